namespace Orrery.Gameplay;

/// <summary>What the network layer has to say, once a frame.</summary>
public sealed class PlayerNetworkMessagesSystem : SystemBase, IUpdate
{
    public void Update(in float deltaTime)
    {
        var players = this.GetFeature<PlayersFeature>()!;
        // First, since the players are created for the one that is active.
        if (world.GetMarker<NetworkSetActivePlayer>(out var active))
            players.SetActivePlayer(active.playerId, notify: false);
        if (world.GetMarker<NetworkPlayerConnectedTimeSynced>(out _))
            players.OnPlayerConnectedTimeSynced();
        if (world.GetMarker<NetworkPlayerDisconnected>(out var left))
            players.OnPlayerDisconnected(left.playerId);
        if (world.GetMarker<NetworkPlayerSelectedElixir>(out var choice))
            players.SelectElixir(choice.elixirId);
    }
}
