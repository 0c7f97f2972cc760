namespace Orrery.Gameplay;

/// <summary>The active poisons on the unit, which come from perks.</summary>
public struct PoisonEffect : IStructComponent
{
    public StackArray10<Item> items;

    public struct Item
    {
        /// <summary>Damage per second, as a share of full health.</summary>
        public float ratePerSecond;
        public float remainingTime;

        /// <summary>Seconds since the last damage.</summary>
        public float stepTime;
        public float tickRate;
    }
}
