namespace Orrery.Gameplay;

/// <summary>The network layer knows which player this screen shows.</summary>
public struct NetworkSetActivePlayer : IMarker
{
    public int playerId;
}
