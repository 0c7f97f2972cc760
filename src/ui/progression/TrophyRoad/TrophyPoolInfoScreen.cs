using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Explains trophies: how fast the pool fills, and what lords add.</summary>
public sealed class TrophyPoolInfoScreen : InfoScreen
{
    readonly Label trophiesPerHourText;
    readonly ListPart<LordTrophyBonusComponent> lordBonuses = new(static () => new LordTrophyBonusComponent())
    {
        Arrangement = Arrangement.Flow,
        Gap = 16,
        Width = Length.Fill,
        Align = Place.Center,
    };

    public TrophyPoolInfoScreen()
        : base(Texts.InfoTrophyPool, ("Trophy", Texts.InfoTrophyPool1), ("TimerSandEmpty", Texts.InfoTrophyPool2), ("Crown", Texts.InfoTrophyPool3))
    {
        content.Insert(
            2,
            new Row
            {
                Width = Length.Fill,
                Align = Place.Center,
                Gap = 14,
                Children = [new Icon("Trophy", 44, Theme.Amber), trophiesPerHourText = new Label(style: Theme.Title with { Color = Theme.Amber })],
            }
        );
        content.Add(lordBonuses);
    }

    protected override void OnShowBegin()
    {
        var road = Metagame.quests.trophyRoad;
        trophiesPerHourText.Text = FormattableString.Invariant($"{road.trophiesRefillRate} / {road.trophiesRefillIntervalMinutes / 60}h");
        lordBonuses.SetItems(ServerConfigs.quests?.TrophyPoolLordBonuses ?? [], static (badge, row) => badge.SetInfo(row.Rarity, row.BonusTrophies));
    }
}
