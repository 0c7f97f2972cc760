namespace Orrery.Gameplay;

/// <summary>The unit's level depends on how many buildings of a type its owner has.</summary>
public struct GlobalUpgrades : IStructComponent
{
    /// <summary>Type id of the building. Each one adds a level from when it is finished until its owner loses it.</summary>
    public int buildingType;

    /// <summary>Number of levels that the unit gets from buildings. The simulation updates it.</summary>
    public int levels;
}
