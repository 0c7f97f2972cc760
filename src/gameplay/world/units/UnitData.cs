namespace Orrery.Gameplay;

/// <summary>In a header: refers to the unit's full template.</summary>
public struct UnitData : IComponentStatic
{
    public AssetRef<DataConfig> value;
}
