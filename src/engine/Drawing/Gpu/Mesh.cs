using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>
/// Triangles in the GPU's memory. The front of (a, b, c) is where <c>cross(b - a, c - a)</c> points: clockwise on the screen.
/// Indexes are 16 bits wide, so one mesh has at most 65,536 vertices.
/// </summary>
public sealed class Mesh(VertexLayout layout, string name = "") : IDisposable
{
    static int lastNumber;

    internal readonly int number = ++lastNumber;
    readonly IGpu gpu = Engine.current.gpu;
    int indexCapacity;

    public string name { get; } = name;
    public VertexBuffer vertices { get; } = new(layout);

    /// <summary>0 if the vertices are drawn in their order.</summary>
    public int indexCount { get; private set; }

    public uint indexBuffer { get; private set; }

    /// <summary>The area that the mesh covers. Objects outside of the picture aren't drawn. Empty bounds are always drawn.</summary>
    public Bounds bounds { get; set; }

    /// <summary>Number of vertices that a draw call of the whole mesh processes.</summary>
    public int drawCount => indexBuffer != 0 ? indexCount : vertices.count;

    /// <summary>For the GPU's own data about the mesh.</summary>
    public object? gpuData { get; set; }

    /// <summary>Replaces all vertices. The fields of the struct must match the layout.</summary>
    public Mesh SetVertices<T>(ReadOnlySpan<T> items)
        where T : unmanaged
    {
        vertices.Write(items);
        return this;
    }

    /// <summary>Three for each triangle.</summary>
    public Mesh SetIndices(ReadOnlySpan<ushort> indices)
    {
        if (indices.Length > indexCapacity)
        {
            // Created before the old one is deleted, for the same reason as in <see cref="VertexBuffer"/>.
            uint larger = gpu.CreateBuffer(BufferKind.Indices, indices.Length * sizeof(ushort));
            if (indexBuffer != 0)
                gpu.DeleteBuffer(indexBuffer);
            (indexBuffer, indexCapacity) = (larger, indices.Length);
        }
        indexCount = indices.Length;
        if (indexCount > 0)
            gpu.WriteBuffer(indexBuffer, BufferKind.Indices, MemoryMarshal.AsBytes(indices));
        return this;
    }

    public void Dispose()
    {
        gpu.ForgetMesh(this);
        vertices.Dispose();
        if (indexBuffer != 0)
            gpu.DeleteBuffer(indexBuffer);
        indexBuffer = 0;
        indexCount = indexCapacity = 0;
    }
}
