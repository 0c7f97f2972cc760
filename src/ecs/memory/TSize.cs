using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Size of an element in bytes.</summary>
public static class TSize<T>
    where T : struct
{
    public static uint size => (uint)Unsafe.SizeOf<T>();
    public static int sizeInt => Unsafe.SizeOf<T>();

    /// <summary>Size rounded up to a multiple of 4: what an array of the allocator reserves for each element.</summary>
    public static uint stride => (size + 3u) & ~3u;
}

/// <summary>Alignment of an element in bytes.</summary>
public static class TAlign<T>
    where T : struct
{
    // A byte in front takes up as much room as the alignment.
    public static readonly int alignInt = Unsafe.SizeOf<(byte, T)>() - Unsafe.SizeOf<T>();
    public static uint align => (uint)alignInt;
}
