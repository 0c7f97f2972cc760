using Hollin;
using Hollin.Look;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A still place of the world that fills its part. Drawn once for the whole run, and again for a window of another shape.</summary>
/// <param name="Diorama">A file of <c>content/look/dioramas/</c>.</param>
/// <param name="Centre">What the camera looks at: x, and z as y.</param>
/// <param name="HalfHeight">Half of what is seen from top to bottom, in the world's units.</param>
/// <param name="Blur">Pixels on a screen 1080 high.</param>
public readonly record struct PlaceShot(string Diorama, Hour Hour, float2 Centre, float HalfHeight, float Blur = 0);

/// <inheritdoc cref="PlaceShot"/>
public sealed class PlaceView : DrawnPart, IEachFrameLate
{
    static Engine? drawnFor;
    static readonly Dictionary<PlaceShot, Backdrop> drawn = [];

    public PlaceView() => (Width, Height) = (Length.Fill, Length.Fill);

    /// <summary>Nothing leaves the part empty.</summary>
    public PlaceShot? Shot { get; set; }

    // Drawing it sets other targets, so it happens before the frame's picture.
    protected override void OnShowBegin() => Prepare(Shot);

    public void OnLateFrame(float seconds) => Prepare(Shot);

    protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        if (Shot is { } shot && Find(shot) is { } backdrop)
            AddClipped(quads, backdrop.texture, area, BackdropView.Cover(backdrop.texture, area), Color.white.WithAlpha(opacity), clip);
    }

    static Backdrop? Find(PlaceShot shot) => drawnFor == Engine.current ? drawn.GetValueOrDefault(shot) : null;

    static void Prepare(PlaceShot? wanted)
    {
        var engine = Engine.current;
        if (wanted is not { } shot || engine.gpu is HeadlessGpu)
            return;
        var size = engine.gpu.screenSize;
        if (Find(shot) is { } known)
        {
            float shape = size.x / (float)size.y * known.texture.height / known.texture.width;
            if (shape is > 0.95f and < 1.05f && size.y <= known.texture.height * 1.25f)
                return;
            known.Dispose();
        }
        if (drawnFor != engine)
            drawn.Clear();
        drawnFor = engine;
        drawn[shot] = new Backdrop(shot.Diorama, size, shot.Hour, shot.Centre, shot.HalfHeight, shot.Blur);
    }
}
