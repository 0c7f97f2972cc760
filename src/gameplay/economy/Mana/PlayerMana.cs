namespace Orrery.Gameplay;

public struct PlayerMana : IStructComponent
{
    public int value;
    public int prevValue;

    /// <summary>Below 0: no limit.</summary>
    public int max;
    public int prevMax;

    /// <summary>A fraction of a mana point, kept until later gains make it a whole one.</summary>
    public float part;
}

/// <summary>All gains and payments since mana was last counted; they are applied together, once a tick.</summary>
public struct PlayerManaAdd : IStructComponent
{
    public int value;

    /// <summary>The payments among them. They count at once, gains only from the next tick on.</summary>
    public int paid;
}
