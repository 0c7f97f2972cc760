using System.Globalization;
using Hollin;
using Hollin.Look;

namespace Orrery.Console;

/// <summary>Shows the duration of each render pass of a battle. Frames take longer while it is active.</summary>
public sealed class PassTimes : Overlay
{
    const float secondsPerText = 0.5f;

    readonly OverlayLabel label = new(18, 700);
    float untilText;
    string text = "";

    public BattlePicture? picture { get; set; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (picture != null)
            picture.clock.isOn = true;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (picture != null)
            picture.clock.isOn = false;
    }

    protected override void OnUpdate(float delta)
    {
        untilText -= Engine.current.time.unscaledDelta;
        if (picture == null || untilText > 0f)
            return;
        untilText = secondsPerText;
        text = string.Join('\n', picture.clock.times.Select(static p => string.Create(CultureInfo.InvariantCulture, $"{p.milliseconds:F1} ms  {p.name}")));
    }

    protected override void Draw(QuadBatch quads) => label.Draw(quads, text, new Rect(8, 40, 1000, 1000), float2.zero, Color.white, 1);

    protected override void OnDestroyed() => label.Dispose();
}
