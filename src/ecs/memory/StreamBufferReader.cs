using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Reads data of a <see cref="StreamBufferWriter"/> from a native copy of the bytes. Must be disposed.</summary>
public unsafe struct StreamBufferReader
{
    public byte* arr;
    public uint arrSize;
    public uint position;

    public StreamBufferReader(ReadOnlySpan<byte> bytes)
    {
        arrSize = (uint)bytes.Length;
        arr = Cuts._makeArray<byte>(Math.Max(1, arrSize), clearMemory: false);
        bytes.CopyTo(new Span<byte>(arr, bytes.Length));
    }

    public readonly uint Remaining => arrSize - position;

    public void Read<T>(ref T value)
        where T : unmanaged => value = Unsafe.ReadUnaligned<T>(GetPointerAndMove((uint)sizeof(T)));

    public T Read<T>()
        where T : unmanaged => Unsafe.ReadUnaligned<T>(GetPointerAndMove((uint)sizeof(T)));

    public void Read(ref byte* pointer, uint length) => Cuts._memcpy(GetPointerAndMove(length), pointer, length);

    public void Read<T>(ref T* pointer, uint length)
        where T : unmanaged
    {
        if (length > Remaining / (uint)sizeof(T))
            throw EndOfData(length);
        uint size = length * (uint)sizeof(T);
        Cuts._memcpy(GetPointerAndMove(size), pointer, size);
    }

    public void ReadBlittable<T>(ref T value, uint size)
        where T : unmanaged
    {
        if (size < sizeof(T))
            throw new ArgumentOutOfRangeException(nameof(size), size, $"{typeof(T)} needs {sizeof(T)} bytes.");
        value = Unsafe.ReadUnaligned<T>(GetPointerAndMove(size));
    }

    /// <summary>Throws without advancing if there are fewer bytes.</summary>
    public byte* GetPointerAndMove(uint size)
    {
        if (size > Remaining)
            throw EndOfData(size);
        var pointer = arr + position;
        position += size;
        return pointer;
    }

    public void Dispose()
    {
        Cuts._free(arr);
        arr = null;
    }

    readonly EndOfStreamException EndOfData(uint wanted) => new($"Wanted {wanted} at byte {position} of {arrSize}.");
}
