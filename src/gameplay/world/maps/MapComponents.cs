using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsMap : IStructComponent;

public struct MapId : IStructComponent
{
    public MapData data;
}

/// <summary>Event of one tick: the map has been loaded.</summary>
public struct MapInitialization : IStructComponent;

public struct IsDropZone : IStructComponent;

public struct DropZoneTimer : IStructComponent
{
    /// <summary>Seconds until the next drop.</summary>
    public float value;
}

public struct DropZoneData : IStructComponent
{
    public float range;
    public float2 fromToTime;
    public int2 fromToValue;
}

public struct IsZone : IStructComponent;

/// <summary>The zone holds a main base and cannot be captured.</summary>
public struct IsMainZone : IStructComponent;

public struct IsMistZone : IStructComponent;

/// <summary>Placed by the map.</summary>
public struct IsInitialUnit : IStructComponent;

public struct IsFlag : IStructComponent;
