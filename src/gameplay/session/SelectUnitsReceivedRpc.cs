namespace Orrery.Gameplay;

public struct SelectUnitsReceivedRpc : IMarker
{
    public PlayerActionSelectUnits action;
    public Entity player;
}
