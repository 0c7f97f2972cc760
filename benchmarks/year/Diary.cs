namespace Orrery.Benchmarks.Year;

/// <summary>On which day the player met each thing for the first time.</summary>
sealed class Diary
{
    readonly Dictionary<(string Kind, string Name), int> days = [];

    public int Today { get; set; }

    public void Meet(string kind, object name) => days.TryAdd((kind, $"{name}"), Today);

    public bool HasMet(string kind, object name) => days.ContainsKey((kind, $"{name}"));

    public IEnumerable<string> NeverMet(string kind, IEnumerable<object> all) =>
        all.Select(name => $"{name}").Distinct().Where(name => !days.ContainsKey((kind, name))).Select(name => $"{kind} {name}");

    /// <summary>Stretches of so many days in which nothing was new, by their number from 1 on.</summary>
    public IEnumerable<int> EmptyStretches(int length, int from, int to) =>
        Enumerable.Range(from / length, (to - from) / length).Where(number => !days.Values.Any(day => day / length == number)).Select(number => number + 1);

    public void Write(TextWriter output)
    {
        foreach (var kind in days.GroupBy(entry => entry.Key.Kind))
        {
            output.WriteLine(kind.Key);
            foreach (var day in kind.GroupBy(entry => entry.Value).OrderBy(day => day.Key))
                output.WriteLine($"  day {day.Key + 1, 3}, week {day.Key / 7 + 1, 2}: {string.Join(", ", day.Select(entry => entry.Key.Name))}");
        }
    }
}
