using System.Globalization;
using Hollin;
using Loam.ECS;

namespace Orrery.Console;

/// <summary>Shows the frames of the last full second, and a checksum that is equal on all machines with the same floating-point results.</summary>
public sealed class FPSCounter : Overlay
{
    static readonly Color green = new(0, 1, 0);

    readonly OverlayLabel label = new(28, 700);
    DateTimeOffset lastTime;
    int framesRendered,
        fps;
    uint matching;

    /// <summary>The displayed text.</summary>
    public string text { get; private set; } = "";

    protected override void OnUpdate(float delta)
    {
        framesRendered++;
        var now = Engine.current.time.utcNow;
        if ((now - lastTime).TotalSeconds < 1.0)
            return;
        (fps, framesRendered, lastTime) = (framesRendered, 0, now);
        text = "";
    }

    protected override void Draw(QuadBatch quads)
    {
        bool isNew = matching == 0 && Worlds.currentWorld != null;
        if (isNew)
            matching = MathUtils.GetHash(World.GetIEEEFloat());
        if (isNew || text.Length == 0)
            text = string.Create(CultureInfo.InvariantCulture, $"FPS: {fps} (M:{matching})");
        label.Draw(quads, text, new Rect(3, 3, 1000, 1000), float2.zero, green, 3);
    }

    protected override void OnDestroyed() => label.Dispose();
}
