using Hollin;
using Hollin.Look;

namespace Orrery.Console;

/// <summary>Shows the backgrounds of the screens: the main screen's battle at dusk on the left, the others' sea on the right.</summary>
public sealed class BackdropsScene : Scenescript
{
    Backdrop battle = null!,
        sea = null!;

    public static void Fill(Scene scene) => new Sceneprop("Backdrops").Add<BackdropsScene>();

    protected override void OnCreated()
    {
        var size = Engine.current.gpu.screenSize;
        battle = new Backdrop("shore", size, Hour.Dusk, new float2(-2, 2), 32f, blur: 1.1f);
        sea = new Backdrop("sea", size, Hour.Day, float2.zero, 26f, blur: 3f);
        Engine.current.drawing.Overlay += Draw;
    }

    protected override void OnDestroyed()
    {
        Engine.current.drawing.Overlay -= Draw;
        battle.Dispose();
        sea.Dispose();
    }

    void Draw(QuadBatch quads)
    {
        var size = Engine.current.gpu.screenSize;
        float half = size.x / 2f;
        quads.Add(battle.texture, new Rect(0, 0, half, size.y), new Rect(0, size.y, half, -size.y), Color.white);
        quads.Add(sea.texture, new Rect(half, 0, half, size.y), new Rect(half, size.y, half, -size.y), Color.white);
    }
}
