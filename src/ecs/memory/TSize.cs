using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Size of an element in bytes.</summary>
public static class TSize<T>
    where T : struct
{
    public static uint size => (uint)Unsafe.SizeOf<T>();
    public static int sizeInt => Unsafe.SizeOf<T>();

    /// <summary>The size rounded up to a multiple of 4, which arrays of the allocator reserve for each element.</summary>
    public static uint stride => (size + 3u) & ~3u;
}

/// <summary>Alignment of an element in bytes.</summary>
public static class TAlign<T>
    where T : struct
{
    // A byte before the element takes as much room as the alignment.
    public static readonly int alignInt = Unsafe.SizeOf<(byte, T)>() - Unsafe.SizeOf<T>();
    public static uint align => (uint)alignInt;
}
