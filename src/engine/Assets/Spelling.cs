namespace Hollin;

/// <summary>Suggests corrections for misspelled names.</summary>
public static class Spelling
{
    /// <summary>Returns <c> Did you mean "x"?</c>, the list of known names if there are only a few, or an empty string.</summary>
    public static string Hint(string wrong, IEnumerable<string> known)
    {
        var names = known.Distinct().Order(StringComparer.Ordinal).ToArray();
        string? best = null;
        int min = (wrong.Length < 4 ? 1 : Math.Max(2, wrong.Length / 3)) + 1;
        foreach (string name in names)
        {
            int distance = Distance(wrong.ToLowerInvariant(), name.ToLowerInvariant());
            if (distance < min)
                (best, min) = (name, distance);
        }
        if (best != null)
            return $" Did you mean \"{best}\"?";
        return names.Length is > 0 and <= 12 ? $" Known: {string.Join(", ", names)}." : "";
    }

    /// <summary>The number of letters that must be added, removed or replaced to turn one string into the other.</summary>
    public static int Distance(string a, string b)
    {
        var row = new int[b.Length + 1];
        for (int j = 0; j <= b.Length; j++)
            row[j] = j;
        for (int i = 1; i <= a.Length; i++)
        {
            int diagonal = row[0];
            row[0] = i;
            for (int j = 1; j <= b.Length; j++)
            {
                int change = diagonal + (a[i - 1] == b[j - 1] ? 0 : 1);
                diagonal = row[j];
                row[j] = Math.Min(change, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[b.Length];
    }
}
