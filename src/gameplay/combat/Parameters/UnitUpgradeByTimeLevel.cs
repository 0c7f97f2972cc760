namespace Orrery.Gameplay;

public struct UnitUpgradeByTimeLevel : IStructComponent
{
    /// <summary>The index of the last level that the unit has reached; -1 before the first.</summary>
    public int value;

    /// <summary>Seconds that the unit has lived.</summary>
    public float age;
}
