using Loam.ECS;

namespace Orrery.Gameplay;

// What unit templates hold for the rest of the game. None of it is stored on entities.

/// <summary>In a header: where the unit's full template lies.</summary>
public struct UnitData : IComponentStatic
{
    public AssetRef<DataConfig> value;
}
