namespace Orrery.Gameplay;

/// <summary>A trigger of the map, or of a package that was placed on it.</summary>
public struct TriggerData : IStructComponent
{
    public MapData.Trigger trigger;
    public MapData mapData;

    /// <summary>The players for whom the trigger runs.</summary>
    public PlayerMask players;

    /// <summary>Id of the placed package; 0 for the map's own triggers.</summary>
    public int dependencyId;
}
