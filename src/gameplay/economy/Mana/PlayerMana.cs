namespace Orrery.Gameplay;

public struct PlayerMana : IStructComponent
{
    public int value;
    public int prevValue;

    /// <summary>Negative for no limit.</summary>
    public int max;
    public int prevMax;

    /// <summary>A fraction of a mana point, kept until later gains complete it.</summary>
    public float part;
}

/// <summary>All gains and payments since the previous update of the player's mana. They are applied together, once per tick.</summary>
public struct PlayerManaAdd : IStructComponent
{
    public int value;

    /// <summary>The payments among them. They reduce the available mana at once, while gains only count from the next tick on.</summary>
    public int paid;
}
