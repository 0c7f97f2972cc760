using System.Numerics;

namespace Loam.ECS;

/// <summary>All array pools that were used since the last world ended.</summary>
public static class ArrayPools
{
    static readonly HashSet<ArrayPoolBase> pools = [];

    internal static void Register(ArrayPoolBase pool) => pools.Add(pool);

    /// <summary>Releases all pooled arrays.</summary>
    public static void Clear()
    {
        foreach (var pool in pools)
            pool.Clear();
        pools.Clear();
    }
}

public abstract class ArrayPoolBase
{
    public abstract void Clear();
}

/// <summary>Arrays with 16, 32, 64 … elements. Main thread only.</summary>
public abstract class ArrayPool<T> : ArrayPoolBase
{
    static ArrayPool<T>? s_sharedInstance;

    public static ArrayPool<T> Shared => s_sharedInstance ?? EnsureSharedCreated();

    public static ArrayPool<T> Create() => new DefaultArrayPool<T>();

    /// <summary>The array has at least this length.</summary>
    public abstract T[] Rent(int minimumLength);

    public abstract void Return(T[] array, bool clearArray = true);

    static ArrayPool<T> EnsureSharedCreated()
    {
        Interlocked.CompareExchange(ref s_sharedInstance, Create(), null);
        return s_sharedInstance;
    }
}

public sealed class DefaultArrayPool<T> : ArrayPool<T>
{
    const int minArrayLength = 16;
    const int lengthLimit = 1 << 30;

    sealed class Bucket(int length, int numberOfBuffers)
    {
        readonly T[]?[] buffers = new T[numberOfBuffers][];
        int index;

        public int bufferLength => length;

        /// <summary>Null if all arrays of this size are in use.</summary>
        public T[]? Rent()
        {
            if (index == buffers.Length)
                return null;
            var buffer = buffers[index];
            buffers[index++] = null;
            return buffer ?? new T[length];
        }

        public void Return(T[] array)
        {
            if (array.Length == length && index > 0)
                buffers[--index] = array;
        }

        public void Clear() => Array.Clear(buffers);
    }

    readonly Bucket[] buckets;

    public DefaultArrayPool(int maxArrayLength = 1024 * 1024, int maxArraysPerBucket = 50)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(maxArrayLength);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(maxArraysPerBucket);
        maxArrayLength = Math.Clamp(maxArrayLength, minArrayLength, lengthLimit);
        buckets = new Bucket[SelectBucketIndex(maxArrayLength) + 1];
        for (int i = 0; i < buckets.Length; i++)
            buckets[i] = new Bucket(minArrayLength << i, maxArraysPerBucket);
    }

    public override T[] Rent(int minimumLength)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(minimumLength);
        if (minimumLength == 0)
            return [];
        ArrayPools.Register(this);
        int index = SelectBucketIndex(minimumLength);
        if (index >= buckets.Length)
            return new T[minimumLength];
        return buckets[index].Rent() ?? (index + 1 < buckets.Length ? buckets[index + 1].Rent() : null) ?? new T[buckets[index].bufferLength];
    }

    public override void Return(T[] array, bool clearArray = true)
    {
        ArgumentNullException.ThrowIfNull(array);
        if (array.Length == 0)
            return;
        int index = SelectBucketIndex(array.Length);
        if (index >= buckets.Length)
            return;
        if (clearArray)
            Array.Clear(array);
        buckets[index].Return(array);
    }

    public override void Clear()
    {
        foreach (var bucket in buckets)
            bucket.Clear();
    }

    static int SelectBucketIndex(int bufferSize)
    {
        uint sixteenths = (uint)(bufferSize - 1) >> 4;
        return sixteenths == 0 ? 0 : BitOperations.Log2(sixteenths) + 1;
    }
}
