namespace Orrery.Gameplay;

public struct PlayerBuildingsDeck : IStructComponent
{
    public StackArray10<Unit> deck;
}

/// <summary>Event that lasts for one tick: the deck was replaced. Contains the previous one.</summary>
public struct PlayerBuildingsDeckChanged : IStructComponent
{
    public StackArray10<Unit> prev;
}
