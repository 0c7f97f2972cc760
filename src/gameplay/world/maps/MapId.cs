namespace Orrery.Gameplay;

public struct MapId : IStructComponent
{
    public MapData data;
}
