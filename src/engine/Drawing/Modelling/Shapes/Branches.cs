namespace Hollin.Modelling;

/// <summary>A coral: a stem that splits into three branches several times, with a knob on each end.</summary>
public sealed class Branches : Shape
{
    public float radius = 0.42f;
    public float length = 1.25f;
    public int forks = 2;

    protected override void Build(MeshBuilder mesh) => Grow(mesh, float3.zero, float3.up, radius, length, forks, 1);

    static void Grow(MeshBuilder mesh, float3 from, float3 along, float radius, float length, int forks, int twist)
    {
        var end = from + along * length;
        new Tube { sides = 5, path = [new(from, radius), new(end, radius * 0.72f)] }.AddTo(mesh);
        if (forks == 0)
        {
            new Ball
            {
                at = end,
                radius = new float3(1.15f, 1.05f, 1.15f) * radius,
                sides = 5,
                rings = 3,
            }.AddTo(mesh);
            return;
        }
        for (int i = 0; i < 3; i++)
        {
            float angle = i * 2f * math.PI / 3f + twist * 1.7f + forks;
            var next = math.normalize(along + new float3(math.cos(angle), 0.25f, math.sin(angle)) * 0.75f);
            Grow(mesh, end, next, radius * 0.7f, length * 0.74f, forks - 1, twist + i);
        }
    }
}
