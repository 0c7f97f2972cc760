using Hollin.Screens;

namespace Orrery.Workshop;

public sealed partial class WorkshopScreen
{
    /// <summary>The way into the workshop.</summary>
    public sealed class WorkshopScreenDebug : ConsoleModule
    {
        public override string Help => "Workshop module";

        [ConsoleCommand("Open Workshop screen")]
        [QuickLink("Open Workshop")]
        public static void Open()
        {
            ScreenStack.current.Find<ConsoleScreen>()?.Hide();
            ScreenStack.current.Show<WorkshopChooserScreen>();
        }
    }
}
