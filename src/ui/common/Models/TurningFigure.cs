namespace Orrery.UI;

/// <summary>A figure that keeps turning, to be seen from all sides.</summary>
public sealed class TurningFigure : TessformViewComponent
{
    const float secondsForOneTurn = 7;

    public override void OnLateFrame(float seconds)
    {
        base.OnLateFrame(seconds);
        offscreenRenderer?.rotation += seconds * 360 / secondsForOneTurn;
    }
}
