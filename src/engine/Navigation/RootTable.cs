namespace Hollin.Navigation;

/// <summary>The shortest known way to every corner that a search has turned at.</summary>
sealed class RootTable
{
    // Two ways round the same corners differ by rounding; neither must rule out the other.
    public const double Slack = 1e-4;

    (int x, int z, double length)[] roots = new (int, int, double)[256];
    int count;
    int[] slots = new int[1024];
    int[] usedIn = new int[1024];
    int search;

    public void Clear()
    {
        count = 0;
        search++;
    }

    public bool IsShortest(int root, double length) => length <= roots[root].length + Slack;

    /// <summary>The corner's number, or -1 when the way is longer than the shortest known one by more than <paramref name="slack"/>.</summary>
    public int Reach(double x, double z, double length, double slack)
    {
        int cornerX = (int)Math.Floor(x + 0.5), cornerZ = (int)Math.Floor(z + 0.5);
        int slot = SlotOf(cornerX, cornerZ);
        if (usedIn[slot] == search)
        {
            int known = slots[slot];
            if (length > roots[known].length + slack)
                return -1;
            roots[known].length = Math.Min(roots[known].length, length);
            return known;
        }
        if (count * 2 >= slots.Length)
        {
            Grow();
            slot = SlotOf(cornerX, cornerZ);
        }
        if (count == roots.Length)
            Array.Resize(ref roots, count * 2);
        roots[count] = (cornerX, cornerZ, length);
        usedIn[slot] = search;
        return slots[slot] = count++;
    }

    int SlotOf(int x, int z)
    {
        int slot = (int)((uint)(x * 73856093 ^ z * 19349663) * 2654435769u >> 12) & slots.Length - 1;
        while (usedIn[slot] == search && (roots[slots[slot]].x != x || roots[slots[slot]].z != z))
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
            int slot = SlotOf(roots[i].x, roots[i].z);
            usedIn[slot] = search;
            slots[slot] = i;
        }
    }
}
