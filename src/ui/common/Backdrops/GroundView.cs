using Hollin;
using Hollin.Look;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>
/// A still view of the sea floor from above. Each is drawn once for the whole run, at most one per frame; the view stays empty
/// until then.
/// </summary>
/// <param name="diorama">A file of <c>content/look/dioramas/</c>.</param>
/// <param name="centre">In the middle: x, and z as y.</param>
public sealed class GroundView(string diorama, Hour hour, float2 centre, float halfHeight) : TextureView, IEachFrame
{
    static readonly Dictionary<(string, Hour, float2, float, int2), Backdrop> drawn = [];
    static (Engine? engine, int frame) last;

    public void OnFrame(float seconds)
    {
        var engine = Engine.current;
        if (Texture != null || Size.x <= 0 || engine.gpu is HeadlessGpu)
            return;
        if (last.engine != engine)
            drawn.Clear();
        float scale = ScreenStack.current.PixelsPerUnit;
        var key = (diorama, hour, centre, halfHeight, new int2(math.max(16, (int)(Size.x * scale)), math.max(16, (int)(Size.y * scale))));
        if (!drawn.TryGetValue(key, out var picture))
        {
            if (last == (engine, engine.time.frameCount))
                return;
            last = (engine, engine.time.frameCount);
            drawn[key] = picture = new Backdrop(diorama, key.Item5, hour, centre, halfHeight, blur: 0);
        }
        (IsUpsideDown, Texture) = (true, picture.texture);
    }
}
