namespace Loam.ECS;

/// <summary>Pooled arrays behind a <see cref="BufferArray{T}"/>, which knows the length that was asked for.</summary>
public static class PoolArray<T>
{
    /// <summary>May be longer than asked for, and holds what the last user left unless it was returned cleared.</summary>
    public static T[] Claim(int length) => ArrayPool<T>.Shared.Rent(length);

    public static void Release(ref T[]? array)
    {
        if (array != null && Pools.isActive)
            ArrayPool<T>.Shared.Return(array);
        array = null;
    }

    /// <param name="realSize">Also clear what lies behind the asked length.</param>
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
