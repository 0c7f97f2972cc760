using System.Globalization;
using System.Text.RegularExpressions;

namespace Orrery.Tests.Abilities;

/// <summary>A sentence on cards, with {0} and {1} for its numbers, and a check whether it is true.</summary>
abstract record Promise(string text)
{
    readonly Regex words = new(Regex.Escape(text).Replace(@"\{0}", "([\\d.]+)").Replace(@"\{1}", "([\\d.]+)"));

    /// <summary>Finds the promises in a text, with their numbers. <paramref name="rest"/> is the unknown remainder.</summary>
    public static List<(T promise, float[] numbers)> FindAll<T>(IEnumerable<T> known, string text, out string rest)
        where T : Promise
    {
        var all = new List<(T, float[])>();
        rest = text;
        foreach (var promise in known)
        {
            var found = promise.words.Match(rest);
            if (!found.Success)
                continue;
            rest = rest.Remove(found.Index, found.Length);
            all.Add((promise, [.. found.Groups.Values.Skip(1).Select(static group => float.Parse(group.Value, CultureInfo.InvariantCulture))]));
        }
        rest = rest.Trim(' ', '.', ',');
        return all;
    }

    /// <summary>Percent.</summary>
    public static float Gain(float with, float without) => 100f * (with / without - 1f);

    /// <summary>Seconds until the health rises for the first time, from its values per tick; 0 for never.</summary>
    public static float SecondsToRise(List<float> healths) =>
        TestBattle.tick * (1 + healths.Zip(healths.Skip(1)).ToList().FindIndex(static pair => pair.Second > pair.First));
}
