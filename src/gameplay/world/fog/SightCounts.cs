namespace Orrery.Gameplay;

/// <summary>
/// How many things show each node of the fog to each team. Most things stand where they stood in the tick before, so only
/// what has changed is counted anew. All of it follows from what is reported in a tick, whatever the ticks before were: so it
/// needs no place in the state.
/// </summary>
// PERF: 500 fighters cost 30 us in place of 70 for drawing every disc into an empty map.
public sealed class SightCounts(int width, int height)
{
    const int teams = StackArray10<bool>.MAX_LENGTH;

    struct Reported
    {
        public Sight sight;

        /// <summary>The last time that it was reported; 0 for never.</summary>
        public int round;
    }

    readonly ushort[]?[] counts = new ushort[]?[teams];
    readonly ushort[] seen = new ushort[width * height];
    Reported[] reported = [];
    List<int> keys = [],
        keysBefore = [];
    int round = 1;

    /// <summary>Who sees each node, a bit for each team. Good after <see cref="End"/>.</summary>
    public ReadOnlySpan<ushort> nodes => seen;

    /// <summary>Rows that have changed since somebody has set it to nothing: the first one, and the one behind the last.</summary>
    public (int from, int to) changedRows { get; set; }

    /// <summary>What a thing shows now. Each has a number of its own, the same in all ticks.</summary>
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

    /// <summary>All have been reported. Who has not shows nothing any more.</summary>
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
        bool isSameTeam = before.team == after.team;
        Count(in after, isSameTeam ? before : default, 1);
        Count(in before, isSameTeam ? after : default, -1);
    }

    /// <summary>Adds to the nodes of the one sight that the other lacks.</summary>
    void Count(in Sight sight, in Sight other, int change)
    {
        if ((uint)sight.team >= teams)
            return;
        var (first, end) = sight.rows;
        (first, end) = (Math.Max(first, 0), Math.Min(end, height));
        if (first >= end)
            return;
        changedRows = changedRows.to == 0 ? (first, end) : (Math.Min(changedRows.from, first), Math.Max(changedRows.to, end));
        ushort[] ofTeam = counts[sight.team] ??= new ushort[seen.Length];
        for (int row = first; row < end; row++)
        {
            var (from, to) = sight.At(row, width);
            var (otherFrom, otherTo) = other.At(row, width);
            Count(ofTeam, sight.team, row * width, from, Math.Min(to, otherFrom), change);
            Count(ofTeam, sight.team, row * width, Math.Max(from, otherTo), to, change);
        }
    }

    void Count(ushort[] ofTeam, int team, int row, int from, int to, int change)
    {
        for (int i = row + from; i < row + to; i++)
        {
            ofTeam[i] = (ushort)(ofTeam[i] + change);
            seen[i] = (ushort)(ofTeam[i] == 0 ? seen[i] & ~(1 << team) : seen[i] | 1 << team);
        }
    }
}
