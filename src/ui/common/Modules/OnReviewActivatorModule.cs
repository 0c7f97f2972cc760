using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

public enum ReviewShowVariant
{
    ShowOnReview,
    ShowOnProduction,
}

/// <summary>Shows its part only while the game is with a store for review, or only when it is not.</summary>
public sealed class OnReviewActivatorModule(ReviewShowVariant showVariant) : PartModule
{
    protected override void OnShowEnd() => Part.IsShown = showVariant == ReviewShowVariant.ShowOnReview == ServerConfigs.IsOnReview();
}
