using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>An array in native memory. Copies of this value refer to the same elements. The creator disposes it.</summary>
public unsafe struct SpanArray<T> : IDisposable
    where T : unmanaged
{
    public T* ptr;
    public int Length;

    public NativeKind allocator;

    public SpanArray(int length, NativeKind kind = NativeKind.Persistent)
    {
        if (length == 0)
            return;
        ptr = Cuts._makeArray<T>((uint)length, clearMemory: true);
        Length = length;
        allocator = kind;
    }

    public SpanArray(ReadOnlySpan<T> source, NativeKind kind = NativeKind.Persistent)
        : this(source.Length, kind)
    {
        source.CopyTo(AsSpan());
    }

    public readonly bool IsCreated => ptr != null;

    public readonly ref T this[int index]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            System.Diagnostics.Debug.Assert((uint)index < (uint)Length, "Index outside the array.");
            return ref ptr[index];
        }
    }

    public readonly Span<T> AsSpan() => new(ptr, Length);

    public readonly Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    public void Dispose()
    {
        if (allocator != NativeKind.None)
            Cuts._free(ptr);
        this = default;
    }
}
