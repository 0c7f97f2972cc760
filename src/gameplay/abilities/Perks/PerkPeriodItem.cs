namespace Orrery.Gameplay;

/// <summary>The timers of a unit's perks.</summary>
public struct PerkPeriodItem : IStructComponent
{
    public StackArray10<Clock> clocks;

    public struct Clock
    {
        /// <summary>The perk to which the timer belongs.</summary>
        public int perkId;
        public float timeLeft;
        public float period;
        public float initialPeriod;
    }
}
