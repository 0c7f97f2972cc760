using Hollin;
using Hollin.Screens;
using Loam.Analytics;
using Loam.ECS;
using Orrery.Gameplay;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The way out of a battle. Asks first where something can be lost.</summary>
sealed class ExitButtonComponent : Button
{
    // Longer than a bad line needs to tell who has lost. In steps: a machine that has stood still for seconds hasn't decided anything.
    const float longestWaitForResult = 4f;
    const int stepsOfWait = 20;

    PopupScreen? question;

    public ExitButtonComponent()
        : base(icon: "ExitRun") => (IsSelectable, IsWayOut, Pressed) = (false, true, AskToLeave);

    /// <summary>Nobody loses anything by leaving.</summary>
    static bool isWatched =>
        Battle.current?.parameters.type is BattleType.Replay or BattleType.Simulation
        || (Battle.current != null && (Worlds.currentWorld.GetModule<NetworkModule>() is { isSpectator: true } || BattleView.IsOut));

    protected override void OnInit()
    {
        var news = Session.current.serverEvents;
        news.unauthenticatedEvent += OnUnauthenticatedEvent;
        Own(R3.Disposable.Create(() => news.unauthenticatedEvent -= OnUnauthenticatedEvent));
    }

    // When the battle ends meanwhile there is nothing left to ask.
    protected override void OnHideBegin()
    {
        base.OnHideBegin();
        question?.Hide();
    }

    public void AskToLeave()
    {
        if (isWatched)
            Leave();
        else if (BattleView.LessonNumber > 0)
            question = new PopupConfig
            {
                closable = true,
                title = Texts.BattleSkipLessons,
                text = Texts.BattleSkipLessonsText,
            }
                .Create()
                .WithButton(PopupButtonName.Cancel, nameStr: Texts.BattleSkipLessonsNo)
                .WithButton(PopupButtonName.Confirm, action: () => SkipLessons().Forget(), nameStr: Texts.BattleSkipLessonsYes)
                .Show();
        else
            question = new PopupConfig
            {
                closable = true,
                title = Texts.BattleLeave,
                text = Texts.BattleLeaveText,
            }
                .Create()
                .WithButton(PopupButtonName.Cancel)
                .WithButton(PopupButtonName.Confirm, PopupButtonStyle.Error, action: Leave, nameStr: Texts.BattleLeaveYes)
                .Show();
    }

    // The opponent is not left with somebody who can't go on.
    static void OnUnauthenticatedEvent()
    {
        Leave();
        PopupHintScreen.Show(Texts.BattleSignedOut);
    }

    /// <summary>Home at once: nobody has lost anything.</summary>
    static async Task SkipLessons()
    {
        try
        {
            // Before the battle ends, or the main screen would begin to guide.
            await Metagame.profile.SkipTutorial();
        }
        catch (Exception e)
        {
            PopupHintScreen.ShowTrouble(e, "The lessons could not be skipped, and the next one stays", Texts.BattleLessonsStay);
        }
        Battle.current?.Exit();
    }

    /// <summary>A player who leaves loses, and sees the result; whoever only watches is simply gone.</summary>
    static void Leave()
    {
        // He may be on his way home already.
        if (Battle.current is not { state: Battle.State.Loaded } battle)
            return;
        Analytics.AddEvent(
            Data.Default.SetName("battle_exit_button").AddData("matchid", Worlds.currentWorld.GetState<OrreryState>().matchingParameters?.Match.MatchId ?? 0)
        );
        if (isWatched)
        {
            // Whoever stops watching does not want to go back into the room.
            Metagame.privateRoomCode = null;
            battle.Exit();
            return;
        }
        Worlds.currentWorld.AddMarker(new NetworkPlayerDisconnected { playerId = Worlds.currentWorld.GetFeature<PlayersFeature>()!.GetActivePlayer() });
        ExitWithoutResult(battle).Forget();
    }

    /// <summary>There are maps on which nobody can lose, or others fight on, and lines that never tell. Nobody has to stay for that.</summary>
    static async Task ExitWithoutResult(Battle battle)
    {
        for (int step = 0; step < stepsOfWait && Battle.current == battle && !HasResult() && !BattleView.IsOut; step++)
            await Engine.current.frame.Delay(longestWaitForResult / stepsOfWait, unscaled: true);
        if (Battle.current == battle && !HasResult())
            battle.Exit();
    }

    static bool HasResult() => ScreenStack.current.Find<FinishMatchScreen>() != null;
}
