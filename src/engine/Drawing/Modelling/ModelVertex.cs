using System.Runtime.InteropServices;

namespace Hollin.Modelling;

/// <summary>One corner of a model as the figures' shaders read it; <see cref="layout"/> says how.</summary>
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

    /// <summary>Smooth over the whole shape.</summary>
    public float3 normal;

    /// <summary>Colour, and how open to the sky the place is.</summary>
    public byte red,
        green,
        blue,
        openness;

    public byte side,
        glow,
        gloss,
        motion;

    /// <summary>Where the part hangs.</summary>
    public float3 pivot;
}
