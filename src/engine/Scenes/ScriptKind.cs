using System.Reflection;

namespace Hollin;

/// <summary>The world's data about a type of script: the frame methods that it overrides, and all scripts of exactly this type.</summary>
sealed class ScriptKind(Type type)
{
    public readonly bool updates = Overrides(type, nameof(Scenescript.OnUpdate));
    public readonly bool updatesLate = Overrides(type, nameof(Scenescript.OnLateUpdate));

    /// <summary>Unordered, so that adding and removing take constant time.</summary>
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

    // A script can have its own method with the same name, which hides the frame method instead of overriding it.
    static bool Overrides(Type type, string method) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public) is { } found
        && found.DeclaringType != typeof(Scenescript)
        && found.GetBaseDefinition().DeclaringType == typeof(Scenescript);
}
