namespace Orrery.Gameplay;

/// <summary>A player slot of the battle. Neutral is the owner of everything that no player has captured.</summary>
public enum Player
{
    Neutral,
    Player1,
    Player2,
    Player3,
    Player4,
    Player5,
    Player6,
    Player7,
    Player8,
}

/// <summary>A set of player slots, where slot n is bit n.</summary>
[Flags]
public enum PlayerMask
{
    Neutral = 1,
    Player1 = 2,
    Player2 = 4,
    Player3 = 8,
    Player4 = 16,
    Player5 = 32,
    Player6 = 64,
    Player7 = 128,
    Player8 = 256,
}

/// <summary>A player's relation to the local player.</summary>
public enum PlayerAuth
{
    Ally,
    Enemy,
}
