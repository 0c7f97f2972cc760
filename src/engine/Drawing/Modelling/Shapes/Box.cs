namespace Hollin.Modelling;

/// <summary>A block that stands on its origin.</summary>
public sealed class Box : Shape
{
    public required float3 size = float3.one;

    /// <summary>Width of the top relative to the bottom: 1 for vertical walls.</summary>
    public float taper = 1f;

    protected override void Build(MeshBuilder mesh)
    {
        var foot = Corners(0f, 1f);
        var top = Corners(size.y, taper);
        for (int side = 0; side < 4; side++)
        {
            int next = (side + 1) % 4;
            // Each side has its own normals, so that edges stay sharp.
            mesh.StartShape();
            mesh.Add(top[side], top[next], foot[next], foot[side]);
        }
        mesh.StartShape();
        mesh.Add(top[3], top[2], top[1], top[0]);
        mesh.StartShape();
        mesh.Add(foot[0], foot[1], foot[2], foot[3]);
    }

    float3[] Corners(float y, float share)
    {
        float x = size.x * 0.5f * share,
            z = size.z * 0.5f * share;
        return [new(-x, y, -z), new(x, y, -z), new(x, y, z), new(-x, y, z)];
    }
}
