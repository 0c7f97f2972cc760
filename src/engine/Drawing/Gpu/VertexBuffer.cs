using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>Vertices or instances in the GPU's memory. The buffer grows when needed and never shrinks.</summary>
public sealed class VertexBuffer(VertexLayout layout) : IDisposable
{
    readonly IGpu gpu = Engine.current.gpu;

    public VertexLayout layout { get; } = layout;

    /// <summary>Number of vertices or instances written by the last <see cref="Write"/>.</summary>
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
        // Most meshes are written only once, so spare room is only added with the second time.
        int capacity = id == 0 ? bytes : bytes * 3 / 2;
        // Created before the old one is deleted. Otherwise the driver could reuse the old id, and meshes would continue to read the old memory.
        uint larger = gpu.CreateBuffer(BufferKind.Vertices, capacity);
        Dispose();
        (id, capacityBytes) = (larger, capacity);
    }
}
