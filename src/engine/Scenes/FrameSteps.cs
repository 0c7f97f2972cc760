using System.Reflection;

namespace Hollin;

/// <summary>Which frame methods a script type overrides, so that the others are never called.</summary>
sealed record FrameSteps(bool update, bool lateUpdate)
{
    static readonly Dictionary<Type, FrameSteps> known = [];

    public static FrameSteps Of(Type type)
    {
        if (!known.TryGetValue(type, out var steps))
            known[type] = steps = new FrameSteps(Overrides(type, nameof(Scenescript.OnUpdate)), Overrides(type, nameof(Scenescript.OnLateUpdate)));
        return steps;
    }

    static bool Overrides(Type type, string method)
        => type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public)!.DeclaringType != typeof(Scenescript);
}
