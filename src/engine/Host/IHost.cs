namespace Hollin;

public enum CursorShape
{
    Arrow,
    Hand,
    Text,

    /// <summary>A command to this position is possible.</summary>
    Move,

    /// <summary>A command to attack an enemy is possible.</summary>
    Attack,

    Forbidden,
    Hidden,
}

/// <summary>A resolution that the screen supports, with its refresh rate.</summary>
public readonly record struct Resolution(int width, int height, int rate);

/// <summary>A window on the desktop that all screens share, without its frame. In pixels, except on macOS, whose units are larger on dense screens.</summary>
public readonly record struct WindowPlace(int2 corner, int2 size, bool isMaximised = false);

/// <summary>The system around the program: window, clipboard, browser, vibration. Main thread only.</summary>
public interface IHost
{
    /// <summary>Only text; empty if there is none.</summary>
    string clipboard { get; set; }

    /// <summary>Opens the page in the user's browser. <see cref="Engine.OpenAddress"/> has checked the address.</summary>
    /// <returns>False if there is no browser.</returns>
    bool Open(Uri address);

    CursorShape cursor { get; set; }

    /// <summary>Keeps the display on even if mouse and keys aren't used for a while.</summary>
    bool keepsDisplayLit { get; set; }

    /// <summary>Full screen instead of a window.</summary>
    bool isFullscreen { get; set; }

    /// <summary>The largest one first.</summary>
    IReadOnlyList<Resolution> resolutions { get; }

    /// <summary>
    /// In full screen, the place to which the window returns. If its screen is gone or too small, the window is centred on one that exists.
    /// </summary>
    WindowPlace place { get; set; }

    /// <param name="strength">0 to 1.</param>
    void Vibrate(float strength, float seconds);

    /// <summary>Signs in with the platform's account. Returns the token, or null if this isn't available or the user cancelled.</summary>
    Task<string?> SignIn(string provider, CancellationToken cancel = default);
}
