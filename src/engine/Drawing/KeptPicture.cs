namespace Hollin;

/// <summary>How much of the last frame the window still holds.</summary>
public enum KeptPicture
{
    /// <summary>Everything must be drawn again.</summary>
    None,

    /// <summary>The player sees the picture, but it can't be drawn on.</summary>
    OnScreen,

    /// <summary>New content is drawn on top of the old picture, so only changes need drawing.</summary>
    Whole,
}
