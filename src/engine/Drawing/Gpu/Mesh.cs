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

    /// <summary>0 when the vertices are drawn in their order.</summary>
    public int indexCount { get; private set; }

    public uint indexBuffer { get; private set; }

    /// <summary>What the mesh takes in, for leaving out what no camera sees; set by who fills it. Empty: always drawn.</summary>
    public Bounds bounds { get; set; }

    /// <summary>How many vertices a draw call of the whole mesh runs through.</summary>
    public int drawCount => indexBuffer != 0 ? indexCount : vertices.count;

    /// <summary>Free for the GPU to remember how the mesh is wired.</summary>
    public object? gpuData { get; set; }

    /// <summary>Replaces all vertices; the struct's fields are those of the layout.</summary>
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
            // First, as vertices do.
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
