using Cindermoor.Interop;
using Hollin;
using Orrery.Meta;

namespace Orrery.UI;

// What each place has to tell just now.
partial class MainScreen
{
    static readonly TextRef castleNote = new("Main.Castle.Note"),
        expeditionsNote = new("Main.Expeditions.Note"),
        leaderboardNote = new("Main.Leaderboard.Note");

    void ShowNotes()
    {
        int training = Metagame.inventory.cards.Value?.Count(static card => card.data.IsTraining) ?? 0,
            trained = Metagame.castles.GetFinishedUnitsCount(),
            recruits = Metagame.castles.CountRecruitmentOpened(),
            lords = LordNews.CountUnmet();
        controls.castleButton.Waiting = trained + lords;
        Say(
            controls.castleButton,
            lords > 0 ? Texts.MainCastleLord
                : trained > 0 ? new TextRef("Main.Castle.Trained").With(trained)
                // Tomorrow others stand there.
                : recruits > 0 ? new TextRef("Main.Castle.Recruits").With(recruits)
                : Metagame.castles.AreCampFiresFull() ? new TextRef("Main.Castle.Full")
                : training > 0 ? new TextRef("Main.Castle.Training").With(training)
                : castleNote
        );
        Say(controls.expeditionsButton, ExpeditionsNote(controls.expeditionsButton));
        var left = Metagame.leaderboards.GetTimeTillSeasonEnd();
        Say(
            controls.leaderboardButton,
            left > TimeSpan.Zero ? new TextRef("Main.Leaderboard.Ends").With(MetagameUtils.GetFormattedTimeShort(left)) : leaderboardNote
        );
    }

    static TextRef ExpeditionsNote(MainTile tile)
    {
        var expeditions = Metagame.expeditions;
        TimeSpan? first = null;
        int back = 0;
        foreach (var one in expeditions.currentExpeditions.Value ?? [])
        {
            if (one.Status is not (Expedition.Types.ExpeditionStatus.InProgress or Expedition.Types.ExpeditionStatus.ReadyToClaim))
                continue;
            var left = one.Status == Expedition.Types.ExpeditionStatus.InProgress ? expeditions.ExpeditionTimeTillRefresh(one.Id) : TimeSpan.Zero;
            first = first < left ? first : left;
            back += left > TimeSpan.Zero ? 0 : 1;
        }
        tile.Waiting = back;
        return first == null ? expeditionsNote
            : first > TimeSpan.Zero ? new TextRef("Main.Expeditions.Away").With(MetagameUtils.GetFormattedTimeShort(first.Value))
            : new TextRef("Main.Expeditions.Back");
    }

    // It is asked every second, and painted when it has changed.
    static void Say(MainTile tile, TextRef note)
    {
        string text = note.ToString();
        if (tile.Note.ToString() != text)
            tile.Note = text;
    }
}
