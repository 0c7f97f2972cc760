namespace Orrery.Gameplay;

public struct UnitUpgradeLevel : IStructComponent
{
    public int value;
}
