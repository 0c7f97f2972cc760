namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the unit was upgraded to a level.</summary>
public struct UpgradeUnitEvent : IStructComponent
{
    public int level;
}
