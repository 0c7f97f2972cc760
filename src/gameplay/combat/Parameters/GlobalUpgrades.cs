namespace Orrery.Gameplay;

/// <summary>The unit's level follows from how many buildings of a kind its owner has.</summary>
public struct GlobalUpgrades : IStructComponent
{
    /// <summary>Type id of the building. Each gives a level from when it is finished until it falls or is lost.</summary>
    public int buildingType;

    /// <summary>How many levels the unit has so. The battle counts them.</summary>
    public int levels;
}
