/*
 * Builds the star as a closed grid of two rows: a zigzag outline just above the ground, and a row
 * whose points all coincide at the raised middle.
 */
namespace Hollin.Modelling;

/// <summary>A star-shaped plate that lies on the ground, higher in the middle.</summary>
public sealed class Star : Shape
{
    public required float radius = 1f;
    public int arms = 5;
    public float height = 0.2f;

    protected override void Build(MeshBuilder mesh)
    {
        var rows = new float3[2][];
        rows[0] = new float3[arms * 2];
        rows[1] = new float3[arms * 2];
        for (int i = 0; i < arms * 2; i++)
        {
            // Five arms give ten points 36 degrees apart, with tips at even i and notches at odd
            // i.
            float angle = math.PI * i / arms,
                r = i % 2 == 0 ? radius : radius * 0.38f;
            rows[0][i] = new float3(math.cos(angle) * r, 0.02f, math.sin(angle) * r);
            rows[1][i] = float3.up * height;
        }
        mesh.AddGrid(rows, isClosed: true);
    }
}
