using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>A vertex of an ordinary mesh. The colour's bytes are red, green, blue and alpha, see <see cref="QuadBatch.Pack"/>.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct MeshVertex(float3 position, float3 normal, float2 uv, uint color = uint.MaxValue)
{
    public static readonly VertexLayout layout = VertexLayout.From(0, VertexFormat.Float3, VertexFormat.Float3, VertexFormat.Float2, VertexFormat.Byte4);

    public float3 position = position;
    public float3 normal = normal;
    public float2 uv = uv;
    public uint color = color;
}
