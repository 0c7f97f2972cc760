using Hollin;

namespace Orrery.UI;

/// <summary>What a screen's header shows.</summary>
public sealed record HeaderConfig
{
    public bool showBackButton { get; init; } = true;
    public bool showGold { get; init; } = true;
    public bool showTrophies { get; init; }
    public bool showTokens { get; init; } = true;
    public bool showVeskShards { get; init; }
    public bool showEssence { get; init; }
    public bool showTitle { get; init; }
    public bool showInfo { get; init; }
    public TextRef? titleText { get; init; }
}
