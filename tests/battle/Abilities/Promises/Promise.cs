using System.Globalization;
using System.Text.RegularExpressions;

namespace Orrery.Tests.Abilities;

/// <summary>A sentence that cards say, with {0} and {1} for its numbers, and how to find out whether it is true.</summary>
abstract record Promise(string text)
{
    readonly Regex words = new(Regex.Escape(text).Replace(@"\{0}", "([\\d.]+)").Replace(@"\{1}", "([\\d.]+)"));

    /// <summary>Which of the promises a text makes, and with which numbers. What is left of it is said by none of them.</summary>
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

    /// <summary>When a fighter or building has mended for the first time, of its healths tick by tick; 0 for never.</summary>
    public static float SecondsToRise(List<float> healths) =>
        TestBattle.tick * (1 + healths.Zip(healths.Skip(1)).ToList().FindIndex(static pair => pair.Second > pair.First));
}
