using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>
/// A list in native memory, for jobs and their results. Copies of this value refer to the same list, so it can be passed to a job. The creator disposes
/// it.
/// </summary>
public unsafe struct NativeList<T> : IDisposable
    where T : unmanaged
{
    struct Body
    {
        public T* items;
        public uint capacity;
        public int length;
    }

    Body* body;

    public NativeList(int capacity, NativeKind kind = NativeKind.Persistent)
    {
        body = Cuts._makeArray<Body>(1, clearMemory: true);
        Capacity = Math.Max(1, capacity);
    }

    public readonly bool IsCreated => body != null;

    /// <summary>Can only be increased.</summary>
    public readonly int Capacity
    {
        get => (int)body->capacity;
        set => Cuts._resizeArray(ref body->items, ref body->capacity, (uint)value);
    }

    /// <summary>Elements that are added by setting it have undefined values.</summary>
    public readonly int Length
    {
        get => body->length;
        set
        {
            if (value > body->capacity)
                Capacity = Math.Max(value, Capacity * 2);
            body->length = value;
        }
    }

    public readonly ref T this[int index]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            System.Diagnostics.Debug.Assert((uint)index < (uint)Length, "Index outside the list.");
            return ref body->items[index];
        }
    }

    /// <summary>Valid until the list grows.</summary>
    public readonly Span<T> AsSpan() => new(body->items, body->length);

    public readonly Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    public readonly void Add(in T item)
    {
        var added = item;
        int index = Length++;
        body->items[index] = added;
    }

    public readonly void RemoveAtSwapBack(int index)
    {
        body->length--;
        body->items[index] = body->items[body->length];
    }

    public readonly void Clear() => body->length = 0;

    public void Dispose()
    {
        if (body == null)
            return;
        Cuts._free(body->items);
        Cuts._free(body);
        body = null;
    }
}
