using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Writes values to native memory in their memory layout. Must be disposed.</summary>
public unsafe struct StreamBufferWriter
{
    public byte* arr;
    public uint arrSize;
    public uint position;

    public StreamBufferWriter(uint capacity)
    {
        SetCapacity(capacity);
    }

    /// <summary>Each increase copies everything, and only adds the requested room. Set the total size first if it is known.</summary>
    public void SetCapacity(uint size) => Cuts._resizeArray(ref arr, ref arrSize, size);

    public void Write(byte* bytes, uint length) => Cuts._memcpy(bytes, GetPointerAndMove(length), length);

    public void Write<T>(T value)
        where T : unmanaged => Unsafe.WriteUnaligned(GetPointerAndMove((uint)sizeof(T)), value);

    public void Write<T>(T* values, uint length)
        where T : unmanaged => Write((byte*)values, checked(length * (uint)sizeof(T)));

    public void WriteBlittable<T>(T value, uint size)
        where T : unmanaged
    {
        if (size < sizeof(T))
            throw new ArgumentOutOfRangeException(nameof(size), size, $"{typeof(T)} needs {sizeof(T)} bytes.");
        Unsafe.WriteUnaligned(GetPointerAndMove(size), value);
    }

    public byte* GetPointerAndMove(uint size)
    {
        SetCapacity(checked(position + size));
        var pointer = arr + position;
        position += size;
        return pointer;
    }

    public readonly byte[] ToArray() => new ReadOnlySpan<byte>(arr, (int)position).ToArray();

    public void Dispose()
    {
        Cuts._free(arr);
        this = default;
    }
}
