using System.Runtime.CompilerServices;

namespace Hollin;

/// <summary>Remembers which fields a file contained, so that one value can override another field by field.</summary>
public static class AuthoredFields
{
    static readonly ConditionalWeakTable<object, string[]> named = [];

    internal static void Note(object value, IEnumerable<string> fields) => named.AddOrUpdate(value, [.. fields]);

    /// <summary>
    /// Returns a copy of the lower value in which the fields that the upper one's file contained are replaced. Both must have the same type. A value that
    /// was created in code replaces the lower one completely.
    /// </summary>
    public static object Merge(object below, object above)
    {
        if (!named.TryGetValue(above, out string[]? fields))
            return above;
        var merged = RuntimeHelpers.GetObjectValue(below)!;
        var members = DataMembers.Of(above.GetType());
        foreach (string field in fields)
            if (members.Find(field) is { } member)
                member.set(merged, member.get(above));
        return merged;
    }
}
