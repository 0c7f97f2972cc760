using Hollin;
using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Shows every control in every state.</summary>
static class ControlsScene
{
    public static void Fill(Scene scene) => ScreenStack.current.Show<ControlsScreen>(immediately: true);
}
