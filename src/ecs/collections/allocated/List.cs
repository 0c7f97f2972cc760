using System.Runtime.CompilerServices;

namespace Loam.ECS.Collections.LowLevel;

/// <summary>
/// A list in allocator memory. An assignment refers to the same elements, and only one of the two lists may grow then. Use <see cref="CopyFrom"/> to copy
/// them.
/// </summary>
/// <remarks>
/// The collections in this namespace have the same names as those of .NET. To use them in a file, write <c>using Loam.ECS.Collections.LowLevel;</c> after
/// the line with the file's namespace. There it takes precedence.
/// </remarks>
public partial struct List<T>
    where T : struct
{
    public MemArrayAllocator<T> arr;
    public int Count;

    public List(ref MemoryAllocator allocator, int capacity)
    {
        arr = new MemArrayAllocator<T>(ref allocator, Helpers.NextPot(Math.Max(1, capacity)));
    }

    public readonly bool isCreated => arr.isCreated;

    public readonly int Capacity() => arr.Length;

    public readonly ref T this[in MemoryAllocator allocator, int index]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get => ref arr[in allocator, index];
    }

    /// <summary>The elements, for a loop that changes them but not the list.</summary>
    public readonly Span<T> AsSpan(in MemoryAllocator allocator) => arr.AsSpan(in allocator, 0, Count);

    /// <summary>For <c>foreach</c> over a list in the state of the current world.</summary>
    public readonly Span<T>.Enumerator GetEnumerator() => AsSpan(in Worlds.current.currentState!.allocator).GetEnumerator();

    public void Add(ref MemoryAllocator allocator, in T obj)
    {
        EnsureCapacity(ref allocator, Count + 1);
        arr[in allocator, Count++] = obj;
    }

    public void AddRange(ref MemoryAllocator allocator, in List<T> collection)
    {
        if (!collection.isCreated)
            throw new ArgumentNullException(nameof(collection));
        if (collection.Count == 0)
            return;
        int count = collection.Count;
        var source = collection.AsSpan(in allocator);
        EnsureCapacity(ref allocator, Count + count);
        // A list can be added to itself: when it grows, its old memory keeps the content until the next allocation.
        source.CopyTo(arr.AsSpan(in allocator, Count, count));
        Count += count;
    }

    public void AddRange(ref MemoryAllocator allocator, ListCopyable<T> collection)
    {
        for (int i = 0; i < collection.Count; i++)
            Add(ref allocator, collection[i]);
    }

    public readonly bool Contains<U>(ref MemoryAllocator allocator, U obj)
        where U : struct, IEquatable<T> => IndexOf(in allocator, obj) >= 0;

    /// <summary>Removes the first equal element and keeps the order of the others.</summary>
    public bool Remove<U>(ref MemoryAllocator allocator, U obj)
        where U : struct, IEquatable<T> => RemoveAt(ref allocator, IndexOf(in allocator, obj));

    public bool RemoveAt(ref MemoryAllocator allocator, int index)
    {
        if ((uint)index >= (uint)Count)
            return false;
        var elements = AsSpan(in allocator);
        elements[(index + 1)..].CopyTo(elements[index..]);
        elements[--Count] = default;
        return true;
    }

    /// <summary>The last element replaces the removed one.</summary>
    public bool RemoveAtFast(ref MemoryAllocator allocator, int index)
    {
        if ((uint)index >= (uint)Count)
            return false;
        Count--;
        arr[in allocator, index] = arr[in allocator, Count];
        return true;
    }

    /// <summary>
    /// Extends the list. New elements are zero, unless <paramref name="options"/> says otherwise. Returns false if it is already long enough.
    /// </summary>
    public bool Resize(ref MemoryAllocator allocator, int newLength, ClearOptions options = ClearOptions.ClearMemory)
    {
        if (newLength <= Count)
            return false;
        arr.Resize(ref allocator, newLength, ClearOptions.UninitializedMemory);
        // The array can contain old elements.
        if (options == ClearOptions.ClearMemory)
            arr.Clear(ref allocator, Count, arr.Length - Count);
        Count = newLength;
        return true;
    }

    public bool EnsureCapacity(ref MemoryAllocator allocator, int capacity) => capacity > arr.Length && arr.Resize(ref allocator, Helpers.NextPot(capacity));

    public void Clear() => Count = 0;

    public readonly void CopyTo(ref MemoryAllocator allocator, ref MemArrayAllocator<T> target, int index)
    {
        if (!target.isCreated)
            throw new ArgumentException("The target has not been created.", nameof(target));
        AsSpan(in allocator).CopyTo(target.AsSpan(in allocator)[index..]);
    }

    /// <summary>Copies the other list.</summary>
    public void CopyFrom(ref MemoryAllocator allocator, in List<T> other)
    {
        arr.CopyFrom(ref allocator, in other.arr);
        Count = other.Count;
    }

    /// <summary>Takes ownership of the other list's memory and frees its own.</summary>
    public void ReplaceWith(ref MemoryAllocator allocator, in List<T> other)
    {
        int count = other.Count;
        arr.ReplaceWith(ref allocator, in other.arr);
        Count = count;
    }

    public readonly unsafe void* GetUnsafePtr(in MemoryAllocator allocator) => arr.GetUnsafePtr(in allocator);

    public void Dispose(ref MemoryAllocator allocator)
    {
        arr.Dispose(ref allocator);
        Count = 0;
    }

    readonly int IndexOf<U>(in MemoryAllocator allocator, U obj)
        where U : struct, IEquatable<T>
    {
        var elements = AsSpan(in allocator);
        for (int i = 0; i < elements.Length; i++)
            if (obj.Equals(elements[i]))
                return i;
        return -1;
    }
}
