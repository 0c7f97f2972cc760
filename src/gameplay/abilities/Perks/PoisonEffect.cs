namespace Orrery.Gameplay;

/// <summary>The poisons that perks have left in the unit.</summary>
public struct PoisonEffect : IStructComponent
{
    public StackArray10<Item> items;

    public struct Item
    {
        /// <summary>Share of full health.</summary>
        public float ratePerSecond;
        public float remainingTime;

        /// <summary>Seconds since the last damage.</summary>
        public float stepTime;
        public float tickRate;
    }
}
