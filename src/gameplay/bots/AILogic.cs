namespace Orrery.Gameplay;

/// <summary>The bot that controls a player. Its memory is kept in components. The object only contains its rules.</summary>
public struct AILogic : IStructComponent
{
    public AILogicContainer value;
}
