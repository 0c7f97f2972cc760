namespace Orrery.Gameplay;

public struct UnitUpgradeByTimeLevel : IStructComponent
{
    /// <summary>Index of the last level that the unit has reached; -1 before the first.</summary>
    public int value;

    /// <summary>The unit's age in seconds.</summary>
    public float age;
}
