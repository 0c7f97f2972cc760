namespace Orrery.Gameplay;

/// <summary>A unit's clock.</summary>
public struct PerkPeriodItem : IStructComponent
{
    public float timeLeft;
    public float period;
    public float initialPeriod;
}
