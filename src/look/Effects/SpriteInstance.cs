using System.Runtime.InteropServices;

namespace Hollin.Look;

/// <summary>What the shader reads of one sprite.</summary>
[StructLayout(LayoutKind.Sequential)]
struct SpriteInstance
{
    public static readonly VertexLayout layout = VertexLayout.From(1, VertexFormat.Float4, VertexFormat.Float4, VertexFormat.Float4);

    public float3 position;

    /// <summary>Radians, counter-clockwise.</summary>
    public float turn;

    public float2 size;
    public float shape;

    /// <summary>1 lies on the ground, 0 faces the camera, -1 does so in front of what stands near.</summary>
    public float flat;

    /// <summary>Multiplied by its alpha; w is how much it covers.</summary>
    public float4 color;
}
