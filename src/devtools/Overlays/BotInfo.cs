using Hollin;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>Shows the difficulty of the bots.</summary>
public sealed class BotInfo : Overlay
{
    readonly OverlayLabel label = new(60, 400);
    string shown = "",
        text = "";

    /// <summary>The name of the bots' default difficulty.</summary>
    public static Func<string> complexity { get; set; } = static () => BotsFeature.defaultComplexity.ToString();

    protected override void Draw(QuadBatch quads)
    {
        string now = complexity();
        if (now != shown)
            (shown, text) = (now, $"Bot: {now}");
        label.Draw(quads, text, new Rect(4, 64, 1000, 1000), float2.zero, Color.white, 4);
    }

    protected override void OnDestroyed() => label.Dispose();
}
