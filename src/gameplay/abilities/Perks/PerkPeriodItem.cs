namespace Orrery.Gameplay;

/// <summary>The clocks of a unit's perks. Each has its own.</summary>
public struct PerkPeriodItem : IStructComponent
{
    public StackArray10<Clock> clocks;

    public struct Clock
    {
        /// <summary>Whose clock it is.</summary>
        public int perkId;
        public float timeLeft;
        public float period;
        public float initialPeriod;
    }
}
