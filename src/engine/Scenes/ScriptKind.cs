using System.Reflection;

namespace Hollin;

/// <summary>What the world knows of a script type: which frame methods it overrides, and all scripts of exactly this type.</summary>
sealed class ScriptKind(Type type)
{
    public readonly bool updates = Overrides(type, nameof(Scenescript.OnUpdate));
    public readonly bool updatesLate = Overrides(type, nameof(Scenescript.OnLateUpdate));

    /// <summary>In no order, so that adding and removing cost the same however many there are.</summary>
    public readonly List<Scenescript> scripts = [];

    public void Add(Scenescript script)
    {
        script.kind = this;
        script.slot = scripts.Count;
        scripts.Add(script);
    }

    public void Remove(Scenescript script)
    {
        if (script.slot < 0)
            return;
        var last = scripts[^1];
        scripts[script.slot] = last;
        last.slot = script.slot;
        scripts.RemoveAt(scripts.Count - 1);
        script.slot = -1;
    }

    // A script may have a method of its own by that name, which hides the frame method and is no override.
    static bool Overrides(Type type, string method) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public) is { } found
        && found.DeclaringType != typeof(Scenescript)
        && found.GetBaseDefinition().DeclaringType == typeof(Scenescript);
}
