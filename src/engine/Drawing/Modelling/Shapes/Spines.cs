namespace Hollin.Modelling;

/// <summary>A sea urchin: a ball with spines on its upper part.</summary>
public sealed class Spines : Shape
{
    public required float radius = 1f;
    public int count = 18;

    /// <summary>From the ball's surface to the tip.</summary>
    public float length = 1f;

    protected override void Build(MeshBuilder mesh)
    {
        new Ball { radius = new float3(radius, radius * 0.85f, radius) }.AddTo(mesh);
        const float goldenAngle = 2.39996f;
        for (int i = 0; i < count; i++)
        {
            float y = 1f - 1.5f * (i + 0.5f) / count,
                r = MathF.Sqrt(1f - y * y);
            var tip = new float3(r * math.cos(i * goldenAngle), y, r * math.sin(i * goldenAngle));
            new Tube { sides = 3, path = [new(tip * (radius * 0.8f), radius * 0.24f), new(tip * (radius + length), 0.01f)] }.AddTo(mesh);
        }
    }
}
