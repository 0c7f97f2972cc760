using Loam.ECS;

namespace Orrery.Gameplay;

// Commands that have been applied, of any player: spectators see them as if they gave them.

public struct SelectUnitsReceivedRpc : IMarker
{
    public PlayerActionSelectUnits action;
    public Entity player;
}

public struct MoveAllUnitsReceivedRpc : IMarker
{
    public PlayerActionMoveAllUnits action;
    public Entity player;
}

public struct MoveUnitEndReceivedRpc : IMarker
{
    public PlayerActionMoveUnitEnd action;
    public Entity player;
}
