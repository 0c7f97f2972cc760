using Hollin;

namespace Orrery.Console;

/// <summary>A scene script that draws over the finished picture while it is active. Sizes are real pixels.</summary>
public abstract class Overlay : Scenescript
{
    protected override void OnEnabled() => Engine.current.drawing.Overlay += Draw;

    protected override void OnDisabled() => Engine.current.drawing.Overlay -= Draw;

    protected abstract void Draw(QuadBatch quads);

    protected static float2 screen => Engine.current.gpu.screenSize;
}
