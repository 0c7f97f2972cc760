using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>The unit's level follows from how many buildings of a kind its owner has.</summary>
public struct GlobalUpgrades : IStructComponent
{
    /// <summary>Type id of the building. The first gives no level, each further one gives one.</summary>
    public int buildingType;
}
