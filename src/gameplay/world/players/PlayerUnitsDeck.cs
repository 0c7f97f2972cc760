namespace Orrery.Gameplay;

public struct PlayerUnitsDeck : IStructComponent
{
    public StackArray10<Unit> deck;
}

/// <summary>Event that lasts for one tick: the deck was replaced. Contains the previous one.</summary>
public struct PlayerUnitsDeckChanged : IStructComponent
{
    public StackArray10<Unit> prev;
}

/// <summary>Costs and counts of deck slots that differ from those of the cards.</summary>
public struct PlayerUnitsDeckOverwrites : IStructComponent
{
    public StackArray10<Item> queue;

    public struct Item
    {
        public bool isActive;
        public int slotId;
        public bool overwriteCost;
        public int cost;
        public bool overwriteCount;
        public int count;
    }
}

/// <summary>Event that lasts for one tick: an override has changed.</summary>
public struct PlayerUnitsDeckOverwritesChanged : IStructComponent;
