using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Loam.ECS;

/// <summary>The lifetime of native memory. All types use the same heap; the value only documents who frees it and when.</summary>
public enum NativeKind
{
    None = 0,

    /// <summary>Freed before the frame ends.</summary>
    Temp = 1,

    /// <summary>Freed when a job is finished.</summary>
    Job = 2,
    Persistent = 3,

    /// <summary>Never freed before the process ends.</summary>
    Domain = 4,
}

/// <summary>Native memory. Methods that copy take the source first.</summary>
public static unsafe class Cuts
{
    public const NativeKind ALLOCATOR = NativeKind.Domain;

    public static void* _make(uint size, int align = 16, NativeKind kind = ALLOCATOR)
    {
        if (align > 16)
            throw new ArgumentOutOfRangeException(nameof(align), align, "Native memory is aligned to 16 bytes at most.");
        return NativeMemory.Alloc(size);
    }

    public static T* _makeArray<T>(uint length, bool clearMemory)
        where T : unmanaged => (T*)(clearMemory ? NativeMemory.AllocZeroed(length, (nuint)sizeof(T)) : NativeMemory.Alloc(length, (nuint)sizeof(T)));

    /// <summary>Never shrinks. New elements are zero.</summary>
    public static void _resizeArray<T>(ref T* arr, ref uint length, uint newLength, bool free = true)
        where T : unmanaged
    {
        if (length >= newLength)
            return;
        var grown = _makeArray<T>(newLength, clearMemory: true);
        if (arr != null)
            _memcpy(arr, grown, (long)length * sizeof(T));
        if (free)
            _free(arr);
        arr = grown;
        length = newLength;
    }

    public static void _free(void* ptr) => NativeMemory.Free(ptr);

    public static void _memclear(void* ptr, long lengthInBytes) => NativeMemory.Clear(ptr, (nuint)lengthInBytes);

    public static void _memcpy(void* srcPtr, void* dstPtr, long lengthInBytes) => NativeMemory.Copy(srcPtr, dstPtr, (nuint)lengthInBytes);

    public static void _memmove(void* srcPtr, void* dstPtr, long lengthInBytes) => Buffer.MemoryCopy(srcPtr, dstPtr, lengthInBytes, lengthInBytes);

    public static int _sizeOf<T>()
        where T : struct => Unsafe.SizeOf<T>();

    public static int _alignOf<T>()
        where T : struct => TAlign<T>.alignInt;
}
