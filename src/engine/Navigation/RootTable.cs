namespace Hollin.Navigation;

/// <summary>The length of the shortest known path to each key.</summary>
sealed class RootTable
{
    /// <summary>Two paths around the same corners can differ by rounding errors. Neither may exclude the other.</summary>
    public const double Slack = 1e-4;

    (ulong key, double length)[] entries = new (ulong, double)[256];
    int count;
    int[] slots = new int[1024];
    int[] usedIn = new int[1024];
    int search = 1;

    public void Clear()
    {
        count = 0;
        search++;
    }

    public bool IsShortest(int entry, double length) => length <= entries[entry].length + Slack;

    /// <summary>The entry's index, or -1 if the path is longer than the shortest known one by more than <paramref name="slack"/>.</summary>
    public int Reach(ulong key, double length, double slack)
    {
        int slot = SlotOf(key);
        if (usedIn[slot] == search)
        {
            int known = slots[slot];
            if (length > entries[known].length + slack)
                return -1;
            entries[known].length = Math.Min(entries[known].length, length);
            return known;
        }
        if (count * 2 >= slots.Length)
        {
            Grow();
            slot = SlotOf(key);
        }
        if (count == entries.Length)
            Array.Resize(ref entries, count * 2);
        entries[count] = (key, length);
        usedIn[slot] = search;
        return slots[slot] = count++;
    }

    int SlotOf(ulong key)
    {
        int slot = (int)(key * 0x9e3779b97f4a7c15 >> 40) & slots.Length - 1;
        while (usedIn[slot] == search && entries[slots[slot]].key != key)
            slot = slot + 1 & slots.Length - 1;
        return slot;
    }

    void Grow()
    {
        slots = new int[slots.Length * 2];
        usedIn = new int[slots.Length];
        search = 1;
        for (int i = 0; i < count; i++)
        {
            int slot = SlotOf(entries[i].key);
            usedIn[slot] = search;
            slots[slot] = i;
        }
    }
}
