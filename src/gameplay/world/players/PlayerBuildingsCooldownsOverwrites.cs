namespace Orrery.Gameplay;

/// <summary>Factors on the cooldown of buildings after certain cards of the player.</summary>
public struct PlayerBuildingsCooldownsOverwrites : IStructComponent
{
    public StackArray10<Item> items;

    public struct Item
    {
        /// <summary>The id of the card's slot in the deck, which can be above ten.</summary>
        public int slotId;
        public float factor;
    }
}
