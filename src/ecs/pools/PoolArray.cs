namespace Loam.ECS;

/// <summary>Pooled arrays as <see cref="BufferArray{T}"/>, which stores the requested length.</summary>
public static class PoolArray<T>
{
    /// <summary>The array can be longer than requested. It contains old values unless it was cleared when it was returned.</summary>
    public static T[] Claim(int length) => ArrayPool<T>.Shared.Rent(length);

    public static void Release(ref T[]? array)
    {
        if (array != null && Pools.isActive)
            ArrayPool<T>.Shared.Return(array);
        array = null;
    }

    /// <param name="realSize">Also clears the elements after the requested length.</param>
    public static BufferArray<T> Spawn(int length, bool realSize = false)
    {
        if (!Pools.isActive)
            return new BufferArray<T>(new T[length], length);
        var array = Claim(length);
        Array.Clear(array, 0, realSize ? array.Length : length);
        return new BufferArray<T>(array, length);
    }

    public static void Recycle(ref BufferArray<T> buffer)
    {
        Recycle(buffer);
        buffer = BufferArray<T>.Empty;
    }

    public static void Recycle(BufferArray<T> buffer)
    {
        T[]? array = buffer.arr;
        if (Pools.isActive)
            Release(ref array);
    }
}
