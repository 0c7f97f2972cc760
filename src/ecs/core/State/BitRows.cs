namespace Loam.ECS;

/// <summary>Sets of small numbers in state memory, one set a row. Grows in both directions.</summary>
unsafe struct BitRows
{
    StateArray<ulong> bits;

    /// <summary>Length of a row.</summary>
    int words;

    public readonly Span<ulong> Row(int row) => new(bits.data + (long)row * words, words);

    public readonly bool Has(int row, int number) => (number >> 6) < words && (bits.data[(long)row * words + (number >> 6)] >> number & 1) != 0;

    public readonly void Set(int row, int number, bool value)
    {
        ref ulong word = ref bits.data[(long)row * words + (number >> 6)];
        word = value ? word | 1ul << number : word & ~(1ul << number);
    }

    /// <summary>Makes room for so many rows of numbers below <paramref name="numbers"/>.</summary>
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
