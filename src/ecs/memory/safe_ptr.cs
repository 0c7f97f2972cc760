namespace Loam.ECS;

/// <summary>A machine address inside an allocator. Valid until another allocator is copied into it, or until it is disposed.</summary>
public readonly unsafe struct safe_ptr(void* ptr)
{
    public readonly byte* ptr = (byte*)ptr;

    public static safe_ptr operator +(safe_ptr pointer, int bytes) => new(pointer.ptr + bytes);

    public static safe_ptr operator +(safe_ptr pointer, uint bytes) => new(pointer.ptr + bytes);

    public static implicit operator void*(safe_ptr pointer) => pointer.ptr;
}

/// <inheritdoc cref="safe_ptr"/>
public readonly unsafe struct safe_ptr<T>(T* ptr)
    where T : unmanaged
{
    public readonly T* ptr = ptr;

    public ref T this[int index] => ref ptr[index];

    public static safe_ptr<T> operator +(safe_ptr<T> pointer, int elements) => new(pointer.ptr + elements);

    public static implicit operator safe_ptr(safe_ptr<T> pointer) => new(pointer.ptr);

    public static explicit operator safe_ptr<T>(safe_ptr pointer) => new((T*)pointer.ptr);
}
