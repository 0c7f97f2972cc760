using Cindermoor.Interop;
using Loam.ECS;
using Orrery.Gameplay.Common.Components;
using Orrery.Meta;
using Orrery.Modules;

namespace Orrery;

// The end of a match, and what comes of it.
public sealed partial class Battle
{
    /// <summary>The match is over. Its answer arrives in <see cref="NetworkModule.finishMatchResponse"/>.</summary>
    /// <param name="winner">The empty entity for a draw.</param>
    public void FinishMatch(in Entity winner)
    {
        var world = Worlds.currentWorld;
        if (parameters.type == BattleType.Matchmaking)
            ReportEnd(world, world.GetState<OrreryState>().matchingParameters!.Match, CreateMatchFinishRequest(in winner)).Forget();
        else
            // Nobody else has to agree to the end of a battle on this machine.
            world.GetModule<NetworkModule>()?.FinishMatch(new BattleFinishMatchResponse { League = 0, IsValid = false });
    }

    /// <summary>Goes on when the player has left meanwhile.</summary>
    async Task ReportEnd(World world, MatchInfo match, BattleFinishMatchRequest result)
    {
        var answer = await MatchServer.Finish(match, MatchStatistics.Create(Tick.MaxValue), result);
        Metagame.SetOutdated();
        if (state == State.Loaded && world.isActive)
            world.GetModule<NetworkModule>()?.FinishMatch(answer ?? new BattleFinishMatchResponse());
    }

    static BattleFinishMatchRequest CreateMatchFinishRequest(in Entity winner)
    {
        var request = new BattleFinishMatchRequest();
        var battle = Worlds.currentWorld.GetState<OrreryState>();
        foreach (ref readonly var entry in battle.playerEntities.GetEnumerator(ref battle.allocator))
        {
            if (!entry.value.IsAlive() || entry.value.Has<IsPlayerNeutral>() || entry.value.Read<PlayerProfileId>().profileId is not (> 0 and var id))
                continue;
            request.Players.Add(new BattleFinishMatchRequest.Types.PlayerMatchResult
            {
                Id = id,
                Result = !winner.IsAlive() ? FinishMatchResult.Draw : entry.value == winner ? FinishMatchResult.Win : FinishMatchResult.Defeat,
            });
        }
        return request;
    }
}
