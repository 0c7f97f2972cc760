using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

public enum ReviewShowVariant
{
    ShowOnReview,
    ShowOnProduction,
}

/// <summary>Shows its part only while a store reviews the game, or only otherwise.</summary>
public sealed class OnReviewActivatorModule(ReviewShowVariant showVariant) : PartModule
{
    protected override void OnShowEnd() => Part.IsShown = showVariant == ReviewShowVariant.ShowOnReview == ServerConfigs.IsOnReview();
}
