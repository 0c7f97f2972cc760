namespace Orrery.Gameplay;

/// <summary>
/// Counts for each node of the fog how many entities reveal it to each team. Most entities haven't moved since the previous tick, so only changes are
/// counted. The result only depends on what is reported in a tick, not on previous ticks, so it needn't be part of the state.
/// </summary>
// PERF: 500 fighters take 30 us instead of 70 for drawing each disc to an empty map.
public sealed class SightCounts(int width, int height)
{
    const int teams = StackArray10<bool>.MAX_LENGTH;

    struct Reported
    {
        public Sight sight;

        /// <summary>The round in which it was last reported; 0 for never.</summary>
        public int round;
    }

    readonly ushort[]?[] counts = new ushort[]?[teams];
    readonly ushort[] seen = new ushort[width * height];
    Reported[] reported = [];
    List<int> keys = [],
        keysBefore = [];
    int round = 1;

    /// <summary>The teams that see each node, with one bit per team. Valid after <see cref="End"/>.</summary>
    public ReadOnlySpan<ushort> nodes => seen;

    /// <summary>The range of rows that have changed since this was last reset: the first one, and the one after the last.</summary>
    public (int from, int to) changedRows { get; set; }

    /// <summary>Reports what an entity reveals now. The key identifies the entity and must be the same in all ticks.</summary>
    public void Report(int key, in Sight sight)
    {
        if (key >= reported.Length)
            Array.Resize(ref reported, Math.Max(key + 1, reported.Length * 2));
        ref var before = ref reported[key];
        if (before.sight != sight)
        {
            Change(in before.sight, in sight);
            before.sight = sight;
        }
        before.round = round;
        keys.Add(key);
    }

    /// <summary>Must be called after all entities were reported. Entities that weren't reported no longer reveal anything.</summary>
    public void End()
    {
        foreach (int key in keysBefore)
        {
            ref var one = ref reported[key];
            if (one.round == round)
                continue;
            Change(in one.sight, default);
            one.sight = default;
        }
        (keys, keysBefore) = (keysBefore, keys);
        keys.Clear();
        round++;
    }

    void Change(in Sight before, in Sight after)
    {
        if (before.team != after.team)
        {
            Count(before.team, in before, default);
            Count(after.team, default, in after);
        }
        else
        {
            Count(after.team, in before, in after);
        }
    }

    /// <summary>Removes the nodes that only the previous sight reveals, and adds those that only the new one does.</summary>
    void Count(int team, in Sight before, in Sight after)
    {
        if ((uint)team >= teams)
            return;
        var (first, end) = Join(before.rows, after.rows);
        (first, end) = (Math.Max(first, 0), Math.Min(end, height));
        if (first >= end)
            return;
        changedRows = Join(changedRows, (first, end));
        ushort[] ofTeam = counts[team] ??= new ushort[seen.Length];
        for (int row = first; row < end; row++)
        {
            var (from, to) = after.At(row, width);
            var (fromBefore, toBefore) = before.At(row, width);
            if (from == fromBefore && to == toBefore)
                continue;
            Count(ofTeam, team, row * width, from, Math.Min(to, fromBefore), 1);
            Count(ofTeam, team, row * width, Math.Max(from, toBefore), to, 1);
            Count(ofTeam, team, row * width, fromBefore, Math.Min(toBefore, from), -1);
            Count(ofTeam, team, row * width, Math.Max(fromBefore, to), toBefore, -1);
        }
    }

    /// <summary>Returns the range that includes both ranges. An end of 0 or less means that a range is empty.</summary>
    static (int from, int to) Join((int from, int to) a, (int from, int to) b) =>
        a.to <= 0 ? b
        : b.to <= 0 ? a
        : (Math.Min(a.from, b.from), Math.Max(a.to, b.to));

    void Count(ushort[] ofTeam, int team, int row, int from, int to, int change)
    {
        for (int i = row + from; i < row + to; i++)
        {
            ofTeam[i] = (ushort)(ofTeam[i] + change);
            seen[i] = (ushort)(ofTeam[i] == 0 ? seen[i] & ~(1 << team) : seen[i] | 1 << team);
        }
    }
}
