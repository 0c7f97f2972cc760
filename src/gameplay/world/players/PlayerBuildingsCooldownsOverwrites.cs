namespace Orrery.Gameplay;

/// <summary>How long buildings rest after some of the player's cards.</summary>
public struct PlayerBuildingsCooldownsOverwrites : IStructComponent
{
    public StackArray10<Item> items;

    public struct Item
    {
        /// <summary>Of the card in the deck, where slots have numbers beyond ten.</summary>
        public int slotId;
        public float factor;
    }
}
