using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The tour's divisions as tabs above the table.</summary>
sealed class LeaderboardDivisionSelector : Part
{
    readonly ListPart<Toggle> list = new(static () => new Toggle(look: ToggleLook.Tab) { Width = 130 }) { Arrangement = Arrangement.Row, Gap = 5 };
    readonly ToggleGroup group = new();

    public LeaderboardDivisionSelector()
    {
        (Background, Padding) = (Theme.Glass(Theme.ButtonRadius, 0.85f, hasShadow: false), 5);
        Add(list);
    }

    public void Redraw(LeaderboardTourInfo tour, int selected, Action<int> onDivisionSelected) =>
        list.SetItems(
            Metagame.leaderboards.GetDivisionsConfig(tour.Season, tour.Tour),
            (item, config) =>
            {
                (item.Text, item.Group, item.Changed) = (MetagameUtils.ToRomanNumeral(config.Division), group, null);
                item.Set(config.Division == selected, silently: true);
                item.Changed = isOn =>
                {
                    if (isOn)
                        onDivisionSelected(config.Division);
                };
            }
        );
}
