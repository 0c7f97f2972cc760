namespace Hollin;

/// <summary>What the window still holds of the frame before.</summary>
public enum KeptPicture
{
    /// <summary>All must be drawn anew.</summary>
    None,

    /// <summary>The player sees it, but it cannot be drawn on.</summary>
    OnScreen,

    /// <summary>What is drawn now comes on top of it, so that only changes are needed.</summary>
    Whole,
}
