namespace Orrery.Gameplay;

public struct NetworkPlayerDisconnected : IMarker
{
    public int playerId;
}
