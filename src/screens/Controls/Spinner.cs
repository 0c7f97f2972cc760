namespace Hollin.Screens;

/// <summary>A turning wheel of dots that stands for waiting. It needs no painting.</summary>
public sealed class Spinner : DrawnPart, IEachFrame
{
    const int dots = 8;

    static readonly Stamp dot = new(new float2(14, 14), static p => p.Fill(new Rect(0, 0, 14, 14), Color.white, 7));

    float turn;

    public Spinner(float size = 60) => (Width, Height) = (size, size);

    public Color Color { get; init; } = Theme.Bone;

    public void OnFrame(float seconds) => turn = (turn + seconds) % 1f;

    protected internal override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        float size = area.height * 0.22f,
            radius = (area.height - size) / 2;
        for (int i = 0; i < dots; i++)
        {
            float age = (turn - i / (float)dots + 1) % 1f;
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / dots);
            var place = new Rect(area.center.x + cos * radius - size / 2, area.center.y + sin * radius - size / 2, size, size);
            AddStamp(quads, dot, place, Color.WithAlpha(opacity * (1 - age * 0.85f)), clip);
        }
    }
}
