namespace Orrery.Gameplay;

public struct PlayerBuildingsDeck : IStructComponent
{
    public StackArray10<Unit> deck;
}

/// <summary>Event of one tick: the deck was replaced; here it is as it was.</summary>
public struct PlayerBuildingsDeckChanged : IStructComponent
{
    public StackArray10<Unit> prev;
}
