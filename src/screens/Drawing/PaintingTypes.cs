using System.Reflection;

namespace Hollin.Screens;

/// <summary>Knows which types of parts paint something themselves. A row or column without background never needs painting.</summary>
static class PaintingTypes
{
    static readonly Dictionary<Type, (bool paints, bool over)> known = [];

    public static bool Paints(Part part) => part.Background != null || Find(part.GetType()).paints;

    public static bool PaintsOver(Part part) => Find(part.GetType()).over;

    static (bool paints, bool over) Find(Type type)
    {
        if (!known.TryGetValue(type, out var answer))
            known[type] = answer = (Overrides(type, "OnPaint"), Overrides(type, "OnPaintOver"));
        return answer;
    }

    static bool Overrides(Type type, string method) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic, [typeof(IPainter)])!.DeclaringType != typeof(Part);
}
