using Hollin.Screens;

namespace Orrery.UI;

public enum ReviewShowVariant { ShowOnReview, ShowOnProduction }

/// <summary>Shows its part only while the game is with a store for review, or only when it is not.</summary>
public sealed class OnReviewActivatorModule(ReviewShowVariant showVariant) : PartModule
{
    /// <summary>Answered by the server's settings once they are there.</summary>
    public static Func<bool> isOnReview { get; set; } = static () => false;

    protected override void OnShowEnd() => Part.IsShown = showVariant == ReviewShowVariant.ShowOnReview == isOnReview();
}
