namespace Orrery.Gameplay;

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
