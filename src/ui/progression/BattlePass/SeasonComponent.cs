using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The season's number, name and time left, for the screen's header.</summary>
sealed class SeasonComponent : Part
{
    readonly Label seasonNumber = new(style: Theme.Note),
        tourNumber = new(style: Theme.Note),
        seasonName = new(style: Theme.Strong);
    readonly ClockComponent seasonTimer = new();

    public SeasonComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 14, Place.Left);
        Children = [seasonNumber, tourNumber, seasonName, new Space(8), seasonTimer];
    }

    /// <param name="ended">Called if the season ends meanwhile.</param>
    public void SetInfo(BattlePassSeason season, Action ended)
    {
        QuestsConfig.instance.TryGetBattlePassSeasonConfig(season.id, out var look);
        seasonNumber.Text = Texts.PassSeason.With(season.id);
        tourNumber.Text = Texts.PassSplit.With(season.tour);
        tourNumber.IsShown = season.tour > 0;
        seasonName.Text = look.name;
        seasonTimer.Ended = ended;
        seasonTimer.Run(season.endDate);
    }

    protected override void OnHideBegin() => seasonTimer.Stop();
}
