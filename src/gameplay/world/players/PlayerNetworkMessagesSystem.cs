namespace Orrery.Gameplay;

/// <summary>Handles the markers of the network layer, once per frame.</summary>
public sealed class PlayerNetworkMessagesSystem : SystemBase, IUpdate
{
    public void Update(in float deltaTime)
    {
        var players = this.GetFeature<PlayersFeature>()!;
        // Must come first, since the active player must be known when the players are created.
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
