namespace Loam.ECS;

/// <summary>Buffers for the ids of open enumerations. Each world has its own.</summary>
sealed class SnapshotPool
{
    readonly Stack<int[]> free = new();

    public int[] Rent(int length)
    {
        if (free.TryPop(out var ids) && ids.Length >= length)
            return ids;
        return new int[Math.Max(256, (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)length))];
    }

    public void Return(int[] ids)
    {
        if (ids.Length > 0)
            free.Push(ids);
    }
}
