namespace Orrery.Gameplay;

/// <summary>Factory and card rest for another time after a call.</summary>
public struct ModifyBuildingCooldownAfterBuild : IComponentStatic
{
    public Item[] modifiers;

    public struct Item
    {
        /// <summary>Row of the deck, from 1.</summary>
        public int tier;
        public float cooldownMultiplier;
    }
}
