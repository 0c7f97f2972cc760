using Loam.ECS;

namespace Orrery.Gameplay.Common.Views;

/// <summary>An arrow along the ground whose head beats, in a colour that says what it points at.</summary>
public sealed class PathArrow : Scenescript
{
    public float capWidth = 3f;
    public float baseSize = 0.2f;

    /// <summary>Units below which it is a plain cone.</summary>
    public float minSize = 6f;

    public float lineWidth = 0.25f;

    /// <summary>How far the head grows and shrinks.</summary>
    public float capAnimationWidth = 0.5f;

    public float capAnimationDuration = 0.5f;
    public float colorAnimationDuration = 0.15f;
    public Color normalColor = Color.white;
    public Color targetColor = new(0.93f, 0.25f, 0.22f);
    public Color targetAllyColor = new(0.4f, 0.9f, 0.5f);

    LineRenderer lineRenderer = null!;
    float3 from, to;
    float beat;

    /// <summary>What it points at, or the empty entity.</summary>
    public Entity arrowTarget { get; private set; }

    protected override void OnCreated()
    {
        lineRenderer = prop.Add<LineRenderer>();
        lineRenderer.normal = float3.up;
        lineRenderer.widthMultiplier = 2f;
        Hide();
    }

    public void Show(in float3 from, in float3 to)
    {
        (this.from, this.to) = (from, to);
        lineRenderer.enabled = true;
    }

    public void Hide() => lineRenderer.enabled = false;

    public void PointAt(in Entity target, in Entity owner)
    {
        if (target == arrowTarget)
            return;
        arrowTarget = target;
        var wanted = !target.IsAlive() ? normalColor : target.Read<Team>().id == owner.Read<Team>().id ? targetAllyColor : targetColor;
        var current = lineRenderer.color;
        Engine.current.tweens.StopSilently(lineRenderer);
        Engine.current.tweens.Start(new Tween { tag = lineRenderer, seconds = colorAnimationDuration, update = t => lineRenderer.color = Color.Lerp(current, wanted, t) });
    }

    protected override void OnUpdate(float delta)
    {
        if (!lineRenderer.enabled)
            return;
        float distance = math.distance(from, to);
        if (distance <= minSize)
        {
            float width = Math.Min(distance / minSize, baseSize / lineRenderer.widthMultiplier + lineWidth);
            lineRenderer.widthCurve = Curve.Line(width, 0f);
            lineRenderer.SetPositions([from, to]);
            return;
        }
        beat = (beat + delta / capAnimationDuration) % 2f;
        float head = (capWidth + (1f - Math.Abs(beat - 1f) * 2f) * capAnimationWidth) / distance;
        lineRenderer.widthCurve = new Curve(new(0f, baseSize / lineRenderer.widthMultiplier + lineWidth), new(0.999f - head, lineWidth), new(1f - head, 1f), new(1f, 0f));
        lineRenderer.SetPositions([from, from + (to - from) * (0.999f - head), from + (to - from) * (1f - head), to]);
    }
}
