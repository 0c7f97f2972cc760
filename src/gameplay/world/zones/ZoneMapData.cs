namespace Orrery.Gameplay;

public struct ZoneMapData : IStructComponent
{
    public MapData.Zone data;

    /// <summary>The zone's area.</summary>
    public Hollin.Bounds[] zoneBounds;
}
