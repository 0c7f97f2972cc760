using Loam.ECS;

namespace Orrery.Gameplay;

// Commands that have been applied, of any player: spectators see them as if they gave them.

public struct SelectUnitsReceivedRpc : IMarker
{
    public PlayerActionSelectUnits action;
    public Entity player;
}
