namespace Orrery.Gameplay;

/// <summary>The players to whom a condition or action refers.</summary>
public enum PlayerCondition
{
    ContextPlayer,
    Any,
    Neutral,
    Player1,
    Player2,
    Player3,
    Player4,
    Player5,
    Player6,
    Player7,
    Player8,
    NotContextPlayer,
}
