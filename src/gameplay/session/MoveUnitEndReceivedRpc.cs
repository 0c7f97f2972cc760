namespace Orrery.Gameplay;

public struct MoveUnitEndReceivedRpc : IMarker
{
    public PlayerActionMoveUnitEnd action;
    public Entity player;
}
