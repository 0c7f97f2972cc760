namespace Orrery.Gameplay;

public struct PlayerUnitsDeck : IStructComponent
{
    public StackArray10<Unit> deck;
}

/// <summary>Event of one tick: the deck was replaced; here it is as it was.</summary>
public struct PlayerUnitsDeckChanged : IStructComponent
{
    public StackArray10<Unit> prev;
}

/// <summary>For each deck slot another cost or count than the card's own.</summary>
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

/// <summary>Event of one tick: an override changed.</summary>
public struct PlayerUnitsDeckOverwritesChanged : IStructComponent;
