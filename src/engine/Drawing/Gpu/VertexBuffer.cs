using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>Vertices or instances in the GPU's memory. Grows when more is written than it holds, and never shrinks.</summary>
public sealed class VertexBuffer(VertexLayout layout) : IDisposable
{
    readonly IGpu gpu = Engine.current.gpu;

    public VertexLayout layout { get; } = layout;

    /// <summary>How many vertices or instances the last <see cref="Write"/> left in it.</summary>
    public int count { get; private set; }

    public int capacityBytes { get; private set; }

    /// <summary>Changes when the buffer grows.</summary>
    public uint id { get; private set; }

    /// <summary>Replaces the content.</summary>
    public void Write<T>(ReadOnlySpan<T> items)
        where T : unmanaged
    {
        var bytes = MemoryMarshal.AsBytes(items);
        if (bytes.Length % layout.stride != 0)
            throw new ArgumentException($"{typeof(T).Name} does not fit a layout of {layout.stride} bytes.");
        if (bytes.Length > capacityBytes)
            Grow(bytes.Length);
        count = bytes.Length / layout.stride;
        if (count > 0)
            gpu.WriteBuffer(id, BufferKind.Vertices, bytes);
    }

    public void Dispose()
    {
        if (id != 0)
            gpu.DeleteBuffer(id);
        id = 0;
        count = capacityBytes = 0;
    }

    void Grow(int bytes)
    {
        // Most meshes are written once: room to spare comes with the second time.
        int capacity = id == 0 ? bytes : bytes * 3 / 2;
        // First, or the driver may give the new one the old one's number, and meshes would go on reading the old memory.
        uint larger = gpu.CreateBuffer(BufferKind.Vertices, capacity);
        Dispose();
        (id, capacityBytes) = (larger, capacity);
    }
}
