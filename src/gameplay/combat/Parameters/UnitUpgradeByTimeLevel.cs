using Loam.ECS;

namespace Orrery.Gameplay;

public struct UnitUpgradeByTimeLevel : IStructComponent
{
    public int value;
}
