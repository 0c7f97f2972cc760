namespace Hollin.Navigation;

/// <summary>A set of points that is refilled for each tile.</summary>
sealed class PointSet
{
    int2[] slots = new int2[64];
    int[] usedIn = new int[64];
    int count,
        round = 1;

    public void Clear()
    {
        count = 0;
        round++;
    }

    public bool Contains(int2 p) => usedIn[SlotOf(p)] == round;

    public void Add(int2 p)
    {
        int slot = SlotOf(p);
        if (usedIn[slot] == round)
            return;
        if (++count * 2 > slots.Length)
        {
            Grow();
            slot = SlotOf(p);
        }
        usedIn[slot] = round;
        slots[slot] = p;
    }

    int SlotOf(int2 p)
    {
        int slot = (int)((uint)(p.x * 73856093 ^ p.y * 19349663) * 2654435769u >> 12) & slots.Length - 1;
        while (usedIn[slot] == round && slots[slot] != p)
            slot = slot + 1 & slots.Length - 1;
        return slot;
    }

    void Grow()
    {
        var (oldSlots, oldUsedIn, oldRound) = (slots, usedIn, round);
        slots = new int2[oldSlots.Length * 2];
        usedIn = new int[slots.Length];
        round = 1;
        for (int i = 0; i < oldSlots.Length; i++)
            if (oldUsedIn[i] == oldRound)
            {
                int slot = SlotOf(oldSlots[i]);
                usedIn[slot] = round;
                slots[slot] = oldSlots[i];
            }
    }
}
