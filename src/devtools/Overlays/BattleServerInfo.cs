using Hollin;

namespace Orrery.Console;

/// <summary>Names the battle server that a developer has chosen in place of the usual one.</summary>
public sealed class BattleServerInfo : Overlay
{
    static readonly Color green = new(0, 1, 0);

    readonly OverlayLabel label = new(28, 700);

    /// <summary>The chosen server's short name; null while none is chosen, and the line stays empty.</summary>
    public static Func<string?> overrideAlias { get; set; } = static () => null;

    protected override void Draw(QuadBatch quads) =>
        label.Draw(quads, overrideAlias() ?? "", new Rect(60, screen.y - 116, 1000, 60), new float2(0, 1), green, 4);

    protected override void OnDestroyed() => label.Dispose();
}
