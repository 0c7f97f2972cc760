using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

public sealed partial class UnitScreen
{
    /// <summary>Console commands for the open page, for taking pictures of fighters.</summary>
    public sealed class UnitScreenDebug : ConsoleModule
    {
        static UnitScreen? Opened => ScreenStack.current.Find<UnitScreen>();

        public override string Alias => "unit";
        public override string Help => "Changes what the page of a unit shows";

        [ConsoleCommand]
        public static void ShowUpgradeMenu() => Opened?.level.Show();

        [ConsoleCommand]
        public static void HideUpgradeMenu() => Opened?.level.Hide();

        [ConsoleCommand]
        public static void ShowUpgradeStats() => ShowStats(withNextLevel: true);

        [ConsoleCommand]
        public static void HideUpgradeStats() => ShowStats(withNextLevel: false);

        [ConsoleCommand]
        public static void IncreaseUnitSize() => Resize(0.1f);

        [ConsoleCommand]
        public static void DecreaseUnitSize() => Resize(-0.1f);

        [ConsoleCommand]
        public static void UnitMoveUp() => Move(-20);

        [ConsoleCommand]
        public static void UnitMoveDown() => Move(20);

        static void ShowStats(bool withNextLevel)
        {
            if (Opened is { card: { } card, configHeader: { } header } screen)
                screen.properties.SetData(header, card.data, withNextLevel && card.hasNextLevel);
        }

        static void Resize(float by)
        {
            if (Opened is { } screen)
                screen.unitRenderer.Scale += by;
        }

        static void Move(float by)
        {
            if (Opened is { } screen)
                screen.unitRenderer.Shift += new float2(0, by);
        }
    }
}
