namespace Orrery.Gameplay;

public struct MoveAllUnitsReceivedRpc : IMarker
{
    public PlayerActionMoveAllUnits action;
    public Entity player;
}
