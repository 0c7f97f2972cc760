using Hollin;

namespace Orrery.Console;

/// <summary>Draws an arrow from a source to a target. In its scene, the target follows the mouse.</summary>
public sealed class DrawArrow : Scenescript
{
    LineRenderer line = null!;
    Camera camera = null!;

    public Sceneprop source { get; private set; } = null!;
    public Sceneprop target { get; private set; } = null!;

    /// <summary>Length of the arrowhead in units.</summary>
    public float capWidth { get; set; } = 4f;

    /// <summary>An arrow up to this length is drawn as a head only.</summary>
    public float minSize { get; set; } = 5f;

    /// <summary>Additional width at the source, in units.</summary>
    public float baseSize { get; set; }

    /// <summary>Width of the arrowhead in units.</summary>
    public float startWidth { get; set; } = 3f;

    public static void Fill(Scene scene) => new Sceneprop("Arrow").Add<DrawArrow>();

    protected override void OnCreated()
    {
        camera = TestCamera.LookDown(halfHeight: 22f);
        line = prop.Add<LineRenderer>(static l => (l.normal, l.color) = (float3.up, Color.Hex("FFC25E")));
        source = AddEnd("Source", "2E8BFF", new float3(-18f, 0f, -6f));
        target = AddEnd("Target", "DC3A30", new float3(14f, 0f, 8f));
    }

    protected override void OnUpdate(float delta)
    {
        var mouse = Engine.current.input.mousePosition;
        if (mouse != float2.zero && camera.ScreenToRay(mouse).HitsLevel(0f, out var point))
            target.position = point;
        Shape();
    }

    void Shape()
    {
        var (from, to) = (source.position, target.position);
        float distance = math.distance(from, to),
            foot = baseSize / startWidth + 0.4f;
        line.widthMultiplier = startWidth;
        if (distance <= minSize)
        {
            line.widthCurve = Curve.Line(foot, 0f);
            line.SetPositions([from, to]);
            return;
        }
        float neck = math.saturate(0.999f - capWidth / distance),
            head = math.saturate(1f - capWidth / distance);
        line.widthCurve = new Curve(new CurveKey(0f, foot), new CurveKey(neck, 0.4f), new CurveKey(head, 1f), new CurveKey(1f, 0f));
        line.SetPositions([from, math.lerp(from, to, neck), math.lerp(from, to, head), to]);
    }

    static Sceneprop AddEnd(string name, string color, float3 at)
    {
        var end = new Sceneprop(name) { position = at, localScale = new float3(1.5f) };
        end.Add<MeshRenderer>(r => (r.mesh, r.color) = (Engine.current.drawing.meshes.ball, Color.Hex(color)));
        return end;
    }
}
