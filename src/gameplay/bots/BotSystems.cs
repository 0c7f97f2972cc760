using Loam.ECS;

namespace Orrery.Gameplay;

public sealed class CreateAISystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-CreateAISystem").With<AICreate>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        var bots = GetFeature<BotsFeature>();
        var request = player.Read<AICreate>();
        if (bots.TakeContainer(in player, request.complexity) is not { } ai)
        {
            bots.ReportOnce(
                $"There is no bot of the strength {BotsFeature.GetComplexity(request.complexity)}. Add one to \"items\" of BotsFeature in battle/features.json."
            );
            return;
        }
        player.Set(new AILogic { value = ai });
        ai.Take(bots, in player, request.disableAutoDefeat);
        if (!player.Has<PlayerName>())
            player.Set(new PlayerName { name = NameOf(in player, BotsFeature.GetComplexity(request.complexity)) });
    }

    // Numbers that follow from the match: a tick that is simulated again must not rename anybody.
    string NameOf(in Entity player, AIComplexity complexity)
    {
        uint random = 0;
        RandomUtils.SetSeed(ref random, unchecked((uint)world.GetState<OrreryState>().matchingParameters!.Match.MatchId * 31 + (uint)player.id + 1));
        return $"Warlord_B{RandomUtils.GetRandomRange(ref random, 11, 99)}{(int)complexity}{RandomUtils.GetRandomRange(ref random, 11, 99)}";
    }
}

public sealed class OnGameStartedSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-OnGameStartedSystem").With<IsGameStarted>().Push();

    public void AdvanceTick(in Entity shared, in float deltaTime)
    {
        if (!GetFeature<BotsFeature>().autoStartAI)
            return;
        var state = world.GetState<OrreryState>();
        foreach (ref readonly var entry in state.playerEntities.GetEnumerator(ref state.allocator))
        {
            var player = entry.value;
            if (!player.Has<IsActive>() || player.Has<IsPlayerControlled>() || player.Has<IsPlayerNeutral>() || player.Has<AI>())
                continue;
            player.Set(new AI());
            player.Set(new AICreate { complexity = BotsFeature.defaultComplexity }, ComponentLifetime.NotifyAllSystems);
        }
    }
}

public sealed class OnGameUpdateSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-OnGameUpdateSystem").With<AILogic>().Without<AIStop>().Without<IsPlayerControlled>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        var state = world.GetState<OrreryState>();
        var players = GetFeature<PlayersFeature>();
        if (!state.playersConnected || (!state.IsMatchWithBot() && !AreAllPeoplePresent(in player, players, state)))
            return;
        int active = players.GetActivePlayer();
        players.SetActivePlayer(player.Read<PlayerId>().id, notify: false);
        try
        {
            player.Read<AILogic>().value.OnTick(deltaTime);
        }
        catch (Exception e)
        {
            GetFeature<BotsFeature>().ReportOnce($"The bot of player {player.Read<PlayerId>().id} has failed and does less in this tick: {e.Message}", e);
        }
        finally
        {
            players.SetActivePlayer(active, notify: false);
        }
    }

    static bool AreAllPeoplePresent(in Entity bot, PlayersFeature players, OrreryState state)
    {
        foreach (var person in state.matchingParameters!.Match.Players)
        {
            if (person.Slot == Cindermoor.Interop.MatchPlayerSlot.Spectator)
                continue;
            var entity = players.GetPlayerEntityByProfileId(person.Profile.Id);
            if (entity == bot || !entity.IsAlive())
                return false;
        }
        return true;
    }
}

public sealed class OnGameEndedSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-OnGameEndedSystem").With<IsGameOver>().Push();

    public void AdvanceTick(in Entity shared, in float deltaTime)
    {
        foreach (var player in GetFeature<BotsFeature>().allAIPlayers)
            player.Read<AILogic>().value.OnGameEnded(shared.Read<IsGameOver>().winner);
    }
}
