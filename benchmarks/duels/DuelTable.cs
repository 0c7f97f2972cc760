using System.Globalization;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Duels;

using Console = System.Console;

/// <summary>Each kind of fighter against each other one, and against a tower and a hall that stand alone.</summary>
sealed class DuelTable
{
    const int spire = 1005;

    /// <summary>Each fighter must be the answer to some, and have some who are the answer to him.</summary>
    const int leastBeaten = 2;

    readonly Dictionary<(int one, int other), Series> pairs = [];
    readonly Roster roster;
    readonly int[] foes;

    public DuelTable(Roster roster, int count, bool hasSkills)
    {
        this.roster = roster;
        foes = [.. roster.fighters, spire, UnitType.MainBase];
        for (int i = 0; i < roster.fighters.Count; i++)
        for (int j = i + 1; j < foes.Length; j++)
        {
            var (one, other) = roster.Pair(roster.fighters[i], foes[j]);
            pairs[(roster.fighters[i], foes[j])] = new Series(one, other, count, first: pairs.Count * count, hasSkills: hasSkills);
        }
    }

    public IEnumerable<Series> series => pairs.Values;

    /// <summary>What is left of the first kind in percent, with a minus what is left of the other one when that wins.</summary>
    public float this[int one, int other] => pairs.TryGetValue((one, other), out var series) ? series.balance : -pairs[(other, one)].balance;

    /// <param name="plain">To show only by how much this table differs from it.</param>
    public void Print(DuelTable? plain = null)
    {
        Console.WriteLine($"{"", 10}{string.Concat(foes.Select(kind => $"{roster.names[kind][..3], 6}"))}{(plain == null ? "  beats" : "")}");
        foreach (int row in roster.fighters)
        {
            var cells = foes.Select(column =>
                column == row ? $"{"·", 6}" : (this[row, column] - (plain?[row, column] ?? 0f)).ToString("+0;-0;0", CultureInfo.InvariantCulture).PadLeft(6)
            );
            Console.WriteLine($"{roster.names[row], 10}{string.Concat(cells)}{(plain == null ? $"{CountBeaten(row), 7}" : "")}");
        }
    }

    /// <summary>Fighters who beat nearly everybody, or nearly nobody.</summary>
    public IEnumerable<string> FindOutsiders() =>
        from kind in roster.fighters
        let beaten = CountBeaten(kind)
        where beaten < leastBeaten || beaten > roster.fighters.Count - 1 - leastBeaten
        select $"{roster.names[kind]} beats {beaten} of {roster.fighters.Count - 1} others.";

    int CountBeaten(int kind) => roster.fighters.Count(other => other != kind && this[kind, other] > 0f);
}
