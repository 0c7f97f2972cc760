namespace Hollin.Screens;

/// <summary>Screens of a higher level lie over those of lower ones. Within a level, the screen that was shown last is on top.</summary>
public enum ScreenLevel
{
    /// <summary>Over the battlefield, below everything else.</summary>
    Overlay,

    Hud,
    Screen,

    /// <summary>
    /// Hides screens that aren't ready. Only questions that the player has to answer meanwhile lie over it: login, consent, maintenance, errors.
    /// </summary>
    Loader,

    Popup,
    Hint,
    Console,
}
