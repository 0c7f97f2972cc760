namespace Orrery.Gameplay;

/// <summary>Determines the match result from the list of losers, to which map triggers, players who leave and bots add players.</summary>
public sealed class EndMatchFeature : Feature
{
    /// <summary>Raised once, when the result is final, for the winner or, after a draw, for the empty entity.</summary>
    public GlobalEvent? onGameEnds;

    protected override void OnConstruct()
    {
        // Must come first, so that the match ends one tick after the cause. Views then see the winners before the result.
        if (!BattleHost.isReplay)
            AddSystem<ShowEndMatchScreenSystem>();
        AddSystem<EndMatchSystem>();
    }

    /// <summary>Finds the current winner; the empty entity after a draw.</summary>
    public static bool TryGetWinner(out Entity winner)
    {
        winner = Entity.Empty;
        int winners = 0;
        var battle = Worlds.currentWorld.GetState<OrreryState>();
        foreach (ref readonly var entry in battle.playerEntities.GetEnumerator(ref battle.allocator))
            if (entry.value.Has<IsWinner>())
                (winner, winners) = (entry.value, winners + 1);
        if (winners > 1)
            winner = Entity.Empty;
        return winners > 0;
    }
}

/// <summary>
/// Ends the match in the simulation, but only informs the player when the result can't change any more: in online matches, a late command could still save
/// a hall.
/// </summary>
public sealed class ShowEndMatchScreenSystem : SystemBase, IAdvanceTick, IUpdatePost
{
    bool isShown;

    public void AdvanceTick(in float deltaTime)
    {
        var state = world.GetState<OrreryState>();
        if (state.gameOver || !EndMatchFeature.TryGetWinner(out var winner))
            return;
        (state.gameOver, state.endTick) = (true, state.tick);
        world.AddNextTickNotification(world.sharedEntity, new IsGameOver { winner = winner });
    }

    public void UpdatePost(in float deltaTime)
    {
        var state = world.GetState<OrreryState>();
        if (isShown || !state.gameOver || !world.GetModule<NetworkModule>()!.IsSettled(state.endTick) || !EndMatchFeature.TryGetWinner(out var winner))
            return;
        isShown = true;
        GetFeature<EndMatchFeature>().onGameEnds?.Execute(in winner);
    }
}

public sealed class EndMatchSystem : SystemBase, IAdvanceTick
{
    Filter allPlayersNotLosers,
        allPlayersLosers,
        allPlayersWinners;

    public override void OnConstruct()
    {
        allPlayersNotLosers = Filter.Create("Filter-ShowEndMatchScreen").With<IsPlayer>().With<IsActive>().Without<IsLooser>().Push();
        allPlayersLosers = Filter.Create("Filter-ShowEndMatchScreen").With<IsLooser>().With<IsPlayer>().Push();
        allPlayersWinners = Filter.Create("Filter-ShowEndMatchScreen").With<IsWinner>().With<IsPlayer>().With<IsActive>().Push();
    }

    public void AdvanceTick(in float deltaTime)
    {
        var state = world.GetState<OrreryState>();
        if (!state.gameIsStarted || allPlayersWinners.Count > 0)
            return;
        if (allPlayersLosers.Count + allPlayersNotLosers.Count >= 2)
            state.playersConnected = true;
        if (!state.playersConnected)
            return;
        int left = 0;
        var last = Entity.Empty;
        foreach (var player in allPlayersNotLosers)
            (last, left) = (player, left + 1);
        if (left == 1 && last.IsAlive())
            last.Set(new IsWinner());
        if (left > 0)
            return;
        // In a draw, all players have lost, so all count as winners.
        foreach (var player in allPlayersLosers)
            player.Set(new IsWinner());
    }
}
