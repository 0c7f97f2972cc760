namespace Hollin.Navigation;

/// <summary>Returns the node with the lowest cost first. Among equal ones the order is always the same.</summary>
sealed class SearchQueue
{
    (double cost, int node)[] heap = new (double, int)[1024];
    int count;

    public void Clear() => count = 0;

    public void Add(double cost, int node)
    {
        if (count == heap.Length)
            Array.Resize(ref heap, count * 2);
        int at = count++;
        while (at > 0)
        {
            int above = at - 1 >> 1;
            if (heap[above].cost <= cost)
                break;
            heap[at] = heap[above];
            at = above;
        }
        heap[at] = (cost, node);
    }

    /// <summary>-1 when empty.</summary>
    public int Take()
    {
        if (count == 0)
            return -1;
        int taken = heap[0].node;
        var last = heap[--count];
        int at = 0;
        for (int below = 1; below < count; below = at * 2 + 1)
        {
            if (below + 1 < count && heap[below + 1].cost < heap[below].cost)
                below++;
            if (heap[below].cost >= last.cost)
                break;
            heap[at] = heap[below];
            at = below;
        }
        heap[at] = last;
        return taken;
    }
}
