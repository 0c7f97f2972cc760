using System.Runtime.InteropServices;

namespace Hollin.Look;

/// <summary>What the shaders read of one figure.</summary>
[StructLayout(LayoutKind.Sequential)]
record struct FigureInstance
{
    public static readonly VertexLayout layout = VertexLayout.From(5, VertexFormat.Float4, VertexFormat.Float4, VertexFormat.Float4);

    public float3 position;
    public float yaw;

    public float scale;

    /// <summary>Half more for the selected.</summary>
    public float side;

    public float walk,
        attack;

    public float flash,
        growth,
        seed;

    /// <summary>Below 0 it says how high the shadow of a crowd reaches, in the model's units.</summary>
    public float fog;
}
