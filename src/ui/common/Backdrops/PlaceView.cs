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
    // Pictures that nobody shows are kept up to this size, all together; drawing one takes a moment.
    const long mostBytes = 64 << 20;

    static Engine? drawnFor;

    // The oldest first.
    static readonly List<Drawn> drawn = [];

    Drawn? mine;

    public PlaceView() => (Width, Height) = (Length.Fill, Length.Fill);

    /// <summary>Nothing leaves the part empty.</summary>
    public PlaceShot? Shot { get; set; }

    // Drawing it sets other targets, so it happens before the frame's picture.
    protected override void OnShowBegin() => Prepare();

    public void OnLateFrame(float seconds) => Prepare();

    protected override void OnHideEnd() => LetGo();

    protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        if (mine?.picture.texture is { } texture)
            AddClipped(quads, texture, area, BackdropView.Cover(texture, area), Color.white.WithAlpha(opacity), clip);
    }

    void Prepare()
    {
        var engine = Engine.current;
        if (Shot is not { } shot || engine.gpu is HeadlessGpu)
            return;
        if (mine?.Fits(shot, engine.gpu.screenSize) == true)
            return;
        LetGo();
        if (drawnFor != engine)
            drawn.Clear();
        drawnFor = engine;
        mine = Find(shot, engine.gpu.screenSize);
        mine.users++;
    }

    static Drawn Find(PlaceShot shot, int2 size)
    {
        var known = drawn.Find(one => one.Fits(shot, size));
        if (known == null)
            drawn.Add(known = new Drawn(shot, new Backdrop(shot.Diorama, size, shot.Hour, shot.Centre, shot.HalfHeight, shot.Blur)));
        return known;
    }

    void LetGo()
    {
        if (mine == null)
            return;
        mine.users--;
        mine = null;
        while (drawn.Sum(static one => one.bytes) > mostBytes && drawn.Find(static one => one.users == 0) is { } unused)
        {
            drawn.Remove(unused);
            unused.picture.Dispose();
        }
    }

    sealed class Drawn(PlaceShot shot, Backdrop picture)
    {
        public readonly Backdrop picture = picture;
        public int users;

        public long bytes => 4L * picture.texture.width * picture.texture.height;

        /// <summary>A window of about the same shape can show it, unless it is much larger.</summary>
        public bool Fits(PlaceShot wanted, int2 size)
        {
            float shape = size.x / (float)size.y * picture.texture.height / picture.texture.width;
            return shot == wanted && shape is > 0.95f and < 1.05f && size.y <= picture.texture.height * 1.25f;
        }
    }
}
