using System.Numerics;

namespace Loam.ECS;

/// <summary>Sets of small numbers in the state's memory, with one set per row. Grows in both directions.</summary>
unsafe struct BitRows
{
    StateArray<ulong> bits;

    /// <summary>Length of a row in words.</summary>
    int words;

    public readonly long bytes => (long)bits.length * sizeof(ulong);

    public readonly Span<ulong> Row(int row) => new(bits.data + (long)row * words, words);

    public readonly bool Has(int row, int number) => (number >> 6) < words && (bits.data[(long)row * words + (number >> 6)] >> number & 1) != 0;

    public readonly void Set(int row, int number, bool value)
    {
        ref ulong word = ref bits.data[(long)row * words + (number >> 6)];
        word = value ? word | 1ul << number : word & ~(1ul << number);
    }

    /// <summary>Whether both sets have a common number.</summary>
    // PERF: called in each tick for hundreds of filters without any entity. A loop over single words took 4 % of the tick, this takes 2 %.
    public readonly bool HasCommon(int row, ReadOnlySpan<ulong> set)
    {
        var own = Row(row);
        int length = Math.Min(own.Length, set.Length),
            i = 0;
        for (; i <= length - Vector<ulong>.Count; i += Vector<ulong>.Count)
            if ((new Vector<ulong>(own[i..]) & new Vector<ulong>(set[i..])) != Vector<ulong>.Zero)
                return true;
        for (; i < length; i++)
            if ((own[i] & set[i]) != 0)
                return true;
        return false;
    }

    /// <summary>Removes the numbers that the given set doesn't contain.</summary>
    public readonly void KeepOnly(int row, ReadOnlySpan<ulong> set)
    {
        var own = Row(row);
        for (int i = 0; i < own.Length; i++)
            own[i] &= i < set.Length ? set[i] : 0;
    }

    /// <param name="newIndices">The new number plus one for each number of the row. It must not be greater than the old one.</param>
    public readonly void Renumber(int row, ReadOnlySpan<int> newIndices)
    {
        var own = Row(row);
        for (int i = 0; i < own.Length; i++)
        {
            ulong left = own[i];
            own[i] = 0;
            for (; left != 0; left &= left - 1)
                Set(row, newIndices[i * 64 + BitOperations.TrailingZeroCount(left)] - 1, true);
        }
    }

    /// <summary>Makes room for this many rows of numbers below <paramref name="numbers"/>.</summary>
    public void Grow(ref MemoryAllocator allocator, int rows, int numbers)
    {
        int needed = numbers + 63 >> 6;
        if (needed > words)
            Widen(ref allocator, Math.Max(needed, words * 2));
        bits.Grow(ref allocator, rows * words);
    }

    public void Rebind(ref MemoryAllocator allocator) => bits.Rebind(ref allocator);

    void Widen(ref MemoryAllocator allocator, int wider)
    {
        int rows = words == 0 ? 0 : bits.length / words;
        StateArray<ulong> grown = default;
        grown.Grow(ref allocator, Math.Max(1, rows) * wider);
        for (int row = 0; row < rows; row++)
            Row(row).CopyTo(new Span<ulong>(grown.data + (long)row * wider, words));
        bits.Free(ref allocator);
        bits = grown;
        words = wider;
    }
}
