using System.Runtime.InteropServices;

namespace Hollin.Modelling;

/// <summary>A vertex of a model for the figures' shaders. See <see cref="layout"/> for its format.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public record struct ModelVertex
{
    public static readonly VertexLayout layout = VertexLayout.From(
        0,
        VertexFormat.Float3,
        VertexFormat.Float3,
        VertexFormat.Byte4,
        VertexFormat.Byte4,
        VertexFormat.Float3
    );

    public float3 position;

    /// <summary>Smoothed over the whole shape.</summary>
    public float3 normal;

    /// <summary>Colour, and the share of the sky that is visible from here.</summary>
    public byte red,
        green,
        blue,
        ambient;

    public byte side,
        glow,
        gloss,
        motion;

    /// <summary>The joint around which the part moves.</summary>
    public float3 pivot;
}
