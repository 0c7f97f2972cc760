namespace Orrery.Gameplay;

/// <summary>Changes the cooldown of the factory and the card after a unit was created.</summary>
public struct ModifyBuildingCooldownAfterBuild : IComponentStatic
{
    public Item[] modifiers;

    public struct Item
    {
        /// <summary>Row of the deck, starting at 1.</summary>
        public int tier;
        public float cooldownMultiplier;
    }
}
