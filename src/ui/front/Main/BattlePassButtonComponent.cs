using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>The way to the season's pass, with its score between two levels.</summary>
public sealed class BattlePassButtonComponent() : ProgressButton("Waves", new TextRef("Pass.Title"), Theme.Tide)
{
    public void SetInfo()
    {
        if (Metagame.quests.battlePass.GetCurrentSeason() is not { } season)
            return;
        var level = season.GetCurrentLevel();
        int count = season.GetAvailableRewardsCount(),
            next = season.GetNextClosestLevelScore();
        SetAvailableQuestPointReward(count > 0 ? season.GetFirstAvailableReward() : season.GetNextClosestReward());
        progress.Value = count > 0 || next == 0 ? 1f : ShareOf(season.score, level.score, next);
        value.Text = new TextRef("Main.Pass.Level").With(level.level);
        Waiting = count;
        ActivateRewardNotification(count > 0);
        IsInteractable = true;
    }

    public void ActivateRewardNotification(bool state) => ShowReady(state);

    protected override void OnShowEnd() =>
        OwnWhileShown(
            Metagame
                .quests.battlePass.seasonAvailable.Select(static _ => Metagame.quests.battlePass.GetCurrentSeason()?.state ?? Observable.Empty<QuestState?>())
                .Switch()
                .Subscribe(_ => SetInfo())
        );
}
