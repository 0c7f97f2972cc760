using System.Runtime.CompilerServices;

namespace Hollin;

/// <summary>Remembers which fields a file named, so that a value can be laid over another one field by field.</summary>
public static class AuthoredFields
{
    static readonly ConditionalWeakTable<object, string[]> named = [];

    internal static void Note(object value, IEnumerable<string> fields) => named.AddOrUpdate(value, [.. fields]);

    /// <summary>
    /// What stands below, with the fields that the file gave above. Both are of one type, and stay as they are. A value that
    /// was made in code replaces the other one whole.
    /// </summary>
    public static object Over(object below, object above)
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
