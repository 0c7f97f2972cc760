using Hollin;

namespace Orrery.Console;

/// <summary>Draws over the finished frame while it is active. Sizes are in real pixels.</summary>
public abstract class Overlay : Scenescript
{
    protected override void OnEnabled() => Engine.current.drawing.Overlay += Draw;

    protected override void OnDisabled() => Engine.current.drawing.Overlay -= Draw;

    protected abstract void Draw(QuadBatch quads);

    protected static float2 screen => Engine.current.gpu.screenSize;
}
