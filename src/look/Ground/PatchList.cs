using System.Runtime.InteropServices;

namespace Hollin.Look;

/// <summary>Squares of ground that one program draws in one call.</summary>
sealed class PatchList : IDisposable
{
    [StructLayout(LayoutKind.Sequential)]
    struct Patch
    {
        public static readonly VertexLayout layout = VertexLayout.From(1, VertexFormat.Float4);
        public float x,
            z,
            width,
            depth;
    }

    readonly VertexBuffer buffer = new(Patch.layout);
    Patch[] patches = new Patch[256];

    public int count { get; private set; }

    public void Clear() => count = 0;

    /// <param name="corner">x, and z as y.</param>
    public void Add(float2 corner, float size)
    {
        if (count == patches.Length)
            Array.Resize(ref patches, count * 2);
        patches[count++] = new Patch
        {
            x = corner.x,
            z = corner.y,
            width = size,
            depth = size,
        };
    }

    /// <summary>Like <see cref="Add"/>, but joins neighbours to rectangles. Add patches row by row, from left to right.</summary>
    // PERF: the software renderer pays for each edge: copying 600 squares takes twice as long as 60 rectangles.
    public void AddJoined(float2 corner, float size)
    {
        if (count > 0 && patches[count - 1] is var last && last.z == corner.y && last.depth == size && last.x + last.width == corner.x)
        {
            patches[count - 1].width += size;
            return;
        }
        JoinLast();
        Add(corner, size);
    }

    // Joins the last patch to an equally wide one below it.
    void JoinLast()
    {
        if (count == 0)
            return;
        var last = patches[count - 1];
        for (int i = count - 2; i >= 0; i--)
        {
            if (patches[i].x != last.x || patches[i].width != last.width || patches[i].z + patches[i].depth != last.z)
                continue;
            patches[i].depth += last.depth;
            count--;
            return;
        }
    }

    /// <summary>Copies the patches to the GPU. Call it after the last one was added.</summary>
    public VertexBuffer Upload()
    {
        buffer.Write<Patch>(patches.AsSpan(0, count));
        return buffer;
    }

    public void Dispose() => buffer.Dispose();
}
