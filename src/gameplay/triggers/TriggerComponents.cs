using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>A trigger of the map, or of a package that is placed on it.</summary>
public struct TriggerData : IStructComponent
{
    public MapData.Trigger trigger;
    public MapData mapData;

    /// <summary>The placed package; 0 for the map's own triggers.</summary>
    public int dependencyId;
}

public struct LocationData : IStructComponent
{
    public MapData.Location location;
    public MapData mapData;
}

/// <summary>The rest of a trigger's actions, which waits.</summary>
public struct TriggerAction : IStructComponent
{
    public Entity trigger;
    public Entity player;
    public int dependencyId;

    /// <summary>Where the actions go on.</summary>
    public int actionIndex;

    /// <summary>Seconds left.</summary>
    public float delay;
}
