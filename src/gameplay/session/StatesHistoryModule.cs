using Loam.ECS.StatesHistory;

namespace Orrery.Modules;

/// <summary>Ten seconds of states, one every four ticks; replays spread thirty over their whole length.</summary>
public sealed class StatesHistoryModule : StatesHistoryModule<OrreryState>
{
    const int replayStates = 30;

    uint ticks = 3;
    uint maxTicksBasedOnPing = 4;
    bool usePingBasedInputTicks;

    /// <param name="ticks">How many ticks ahead a command is scheduled.</param>
    /// <param name="maxTicks">The most that a slow connection may make of it.</param>
    public void SetTicksForInput(uint ticks, uint maxTicks, bool usePingBasedTicks)
        => (this.ticks, maxTicksBasedOnPing, usePingBasedInputTicks) = (ticks, maxTicks, usePingBasedTicks);

    public override uint GetTicksPerState() => BattleHost.isReplay ? (uint)Math.Max(1, BattleHost.current!.replayDurationInTicks / replayStates) : 4;

    public override uint GetQueueCapacity() => BattleHost.isReplay ? replayStates : (uint)(10f / world.GetTickTime() / GetTicksPerState());

    public override uint GetTicksForInput()
    {
        if (!usePingBasedInputTicks || world.GetModule<NetworkModule>() is not { } network || world.GetState<OrreryState>().IsMatchWithBot())
            return ticks;
        return Math.Min(maxTicksBasedOnPing, (uint)Math.Ceiling(network.pingStorage.avg / world.GetTickTime()));
    }
}
