namespace Orrery.Gameplay;

public struct LocationData : IStructComponent
{
    public MapData.Location location;
    public MapData mapData;
}
