using Loam.ECS;

namespace Orrery.Gameplay;

public struct ZoneMapData : IStructComponent
{
    public MapData.Zone data;

    /// <summary>The zone's area.</summary>
    public Hollin.Bounds[] zoneBounds;
}

/// <summary>Event of one tick: the zone is new.</summary>
public struct ZoneInitialization : IStructComponent
{
    public bool hasMainBase;
}
