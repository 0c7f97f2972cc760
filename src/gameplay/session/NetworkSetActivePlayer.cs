namespace Orrery.Gameplay;

/// <summary>The network layer has determined from which player's side the battle is shown.</summary>
public struct NetworkSetActivePlayer : IMarker
{
    public int playerId;
}
