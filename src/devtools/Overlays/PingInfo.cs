using System.Globalization;
using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>Shows the latency to the battle's peers in milliseconds: minimum, average, median, maximum.</summary>
public sealed class PingInfo : Overlay
{
    static readonly Color green = new(0, 1, 0);

    readonly OverlayLabel label = new(28, 700);
    (double, double, double, double) shown = (-1, 0, 0, 0);

    /// <summary>The displayed text.</summary>
    public string text { get; private set; } = "";

    /// <summary>The values of the current battle in seconds, or null outside of one.</summary>
    public static Func<(double min, double avg, double mean, double max)?> ping { get; set; } =
        static () => Worlds.currentWorld?.GetModule<NetworkModule>()?.pingStorage is { } p ? (p.min, p.avg, p.mean, p.max) : null;

    protected override void Draw(QuadBatch quads)
    {
        var now = ping() ?? default;
        if (now != shown)
        {
            shown = now;
            // Before the first sample, minimum and maximum are infinite.
            text = string.Create(CultureInfo.InvariantCulture, $"{now.min * 1000.0:0} / {now.avg * 1000.0:0} / {now.mean * 1000.0:0} / {now.max * 1000.0:0}");
        }
        label.Draw(quads, text, new Rect(screen.x - 1060, screen.y - 120, 1000, 60), float2.one, green, 4);
    }

    protected override void OnDestroyed() => label.Dispose();
}
