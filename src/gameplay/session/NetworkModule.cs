using Cindermoor.Interop;
using Loam.ECS;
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
}
