namespace Orrery.Gameplay;

/// <summary>On a player: the bot that plays him. What it remembers lies in components; the object only knows how to play.</summary>
public struct AILogic : IStructComponent
{
    public AILogicContainer value;
}
