using Loam.ECS;

namespace Orrery.Modules;

/// <summary>Writes down what has been commanded in a match.</summary>
public sealed class ReplaysModule : IModuleBase
{
    public World world { get; set; } = null!;

    public void OnConstruct() { }
    public void OnDeconstruct() { }

    /// <summary>Keeps the match up to now. Battles on this machine alone are not kept.</summary>
    public Task SaveReplay()
    {
        if (Battle.current?.parameters.type == BattleType.Matchmaking)
            Replays.Save(new BattleReplay(world.GetState<OrreryState>().matchingParameters!, [.. world.GetModule<StatesHistoryModule>()!.GetEvents()]));
        return Task.CompletedTask;
    }
}
