using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Shows the controls for the eye; everything on it works.</summary>
sealed partial class ControlsScreen : Screen
{
    float progress;

    void Advance()
    {
        progress = (progress + 0.1f) % 1.05f;
        bar.Value = progress;
        coins.Set(coins.Value + 1250);
    }
}
