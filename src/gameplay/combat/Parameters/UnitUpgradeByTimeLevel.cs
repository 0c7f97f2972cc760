namespace Orrery.Gameplay;

public struct UnitUpgradeByTimeLevel : IStructComponent
{
    /// <summary>The last one reached; -1 before the first.</summary>
    public int value;

    /// <summary>Seconds that the unit has lived.</summary>
    public float age;
}
