namespace Orrery.Gameplay;

/// <summary>In a header: where the unit's full template lies.</summary>
public struct UnitData : IComponentStatic
{
    public AssetRef<DataConfig> value;
}
