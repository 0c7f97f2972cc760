namespace Hollin;

public enum CursorShape
{
    Arrow,
    Hand,
    Text,

    /// <summary>A command leads there.</summary>
    Move,

    /// <summary>It leads to an enemy.</summary>
    Attack,

    Forbidden,
    Hidden,
}

/// <summary>A picture size that the screen can show, with its frames a second.</summary>
public readonly record struct Resolution(int width, int height, int rate);

/// <summary>What surrounds the program: window, clipboard, browser, things that shake. Main thread only.</summary>
public interface IHost
{
    /// <summary>Text only; empty when there is none.</summary>
    string clipboard { get; set; }

    /// <summary>Shows the page in the user's browser. <see cref="Engine.OpenAddress"/> has checked the address.</summary>
    /// <returns>False when there is no browser.</returns>
    bool Open(Uri address);

    CursorShape cursor { get; set; }

    /// <summary>The display stays lit although nobody may touch mouse or keys for a while.</summary>
    bool keepsDisplayLit { get; set; }

    /// <summary>Whole screen or a window of its own size.</summary>
    bool isFullscreen { get; set; }

    /// <summary>Largest first.</summary>
    IReadOnlyList<Resolution> resolutions { get; }

    /// <summary>The window's size in pixels.</summary>
    int2 size { get; set; }

    /// <param name="strength">0 to 1.</param>
    void Vibrate(float strength, float seconds);

    /// <summary>The platform's own sign-in; the token, or null when it is not offered or the user gave up.</summary>
    Task<string?> SignIn(string provider, CancellationToken cancel = default);
}
