using System.Runtime.InteropServices;

namespace Hollin.Look;

/// <summary>A figure's data for the shaders.</summary>
[StructLayout(LayoutKind.Sequential)]
record struct FigureInstance
{
    public static readonly VertexLayout layout = VertexLayout.From(5, VertexFormat.Float4, VertexFormat.Float4, VertexFormat.Float4);

    public float3 position;
    public float yaw;

    public float scale;

    /// <summary>The side's number, plus 0.5 if the figure is selected.</summary>
    public float side;

    public float walk,
        attack;

    public float flash,
        growth,
        seed;

    /// <summary>
    /// How much the figure has the sea's colours. A negative value is the height up to which a crowd darkens the figure, in the model's units.
    /// </summary>
    public float fog;
}
