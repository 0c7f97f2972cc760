using Cindermoor.Interop;
using Loam.ECS;
using Loam.ECS.StatesHistory;
using Orrery.Markers;

namespace Orrery.Modules;

/// <summary>The battle's way from outside into the simulation. A battle on this machine alone sends nothing.</summary>
public sealed class NetworkModule : Loam.ECS.Network.NetworkModule
{
    int localActorId;

    /// <summary>The answer to the end of the match; nothing until it arrives.</summary>
    public ObservableValue<BattleFinishMatchResponse?> finishMatchResponse { get; } = new();

    /// <summary>Watches only, and sends no commands.</summary>
    public bool isSpectator => localActorId == 0;

    public override int GetRPCOrder() => localActorId;
    public override Loam.ECS.Network.NetworkType GetNetworkType() => Loam.ECS.Network.NetworkType.RunLocal;

    /// <summary>Starts a battle on this machine: the person plays the first player. The players' feature takes it from here.</summary>
    public void ConnectLocally()
    {
        localActorId = 1;
        world.AddMarker(new NetworkSetActivePlayer { playerId = localActorId });
        world.AddMarker(new NetworkPlayerConnectedTimeSynced());
    }

    public void FinishMatch(BattleFinishMatchResponse response)
    {
        world.GetState<OrreryState>().gameOver = true;
        finishMatchResponse.Value = response;
    }

    /// <summary>Only those who play the match command anything in it.</summary>
    protected override string? FindFault(in HistoryEvent received, int sender)
    {
        if (base.FindFault(received, sender) is { } fault)
            return fault;
        var players = world.GetState<OrreryState>().matchingParameters?.Match.Players;
        bool isPlayer = received.order >= 1 && received.order <= (players?.Count(static player => player.Slot != MatchPlayerSlot.Spectator) ?? 0);
        return received.storeInHistory && !isPlayer ? "Who sends it does not play." : null;
    }
}
