namespace Hollin.Screens;

/// <summary>What lies over what. Screens of one level lie in the order in which they were shown.</summary>
public enum ScreenLevel
{
    /// <summary>Over the battlefield, under everything else.</summary>
    Overlay,

    Hud,
    Screen,

    /// <summary>Hides the screens that are not ready. What the player has to answer meanwhile lies over it: login, consent, maintenance, errors.</summary>
    Loader,

    Popup,
    Hint,
    Console,
}
