namespace Orrery.UI;

/// <summary>A figure that turns round by itself, so that it is seen from all sides.</summary>
public sealed class TurningFigure : TessformViewComponent
{
    const float secondsForOneTurn = 7;

    public override void OnLateFrame(float seconds)
    {
        base.OnLateFrame(seconds);
        offscreenRenderer?.rotation += seconds * 360 / secondsForOneTurn;
    }
}
