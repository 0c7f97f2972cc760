using System.Runtime.InteropServices;

namespace Hollin.Look;

/// <summary>A sprite's data for the shader.</summary>
[StructLayout(LayoutKind.Sequential)]
struct SpriteInstance
{
    public static readonly VertexLayout layout = VertexLayout.From(1, VertexFormat.Float4, VertexFormat.Float4, VertexFormat.Float4);

    public float3 position;

    /// <summary>Radians, counter-clockwise.</summary>
    public float turn;

    public float2 size;
    public float shape;

    /// <summary>1 for a sprite on the ground, 0 for one that faces the camera, -1 for one that also covers what stands near it.</summary>
    public float flat;

    /// <summary>The colour multiplied by its alpha; w is how much the sprite covers what is behind it.</summary>
    public float4 color;

    public readonly Rect HiddenGround(in PictureView view)
    {
        var (sin, cos) = MathF.SinCos(turn);
        (sin, cos) = (MathF.Abs(sin), MathF.Abs(cos));
        var half = new float2(size.x * cos + size.y * sin, size.x * sin + size.y * cos) * 0.5f;
        if (flat > 0.5f)
            half.y *= view.groundSlope;
        return view.GroundBehind(position, half, half);
    }
}
