namespace Orrery.Gameplay;

/// <summary>Event of one tick: the unit was raised to a level.</summary>
public struct UpgradeUnitEvent : IStructComponent
{
    public int level;
}
