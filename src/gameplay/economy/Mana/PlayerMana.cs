namespace Orrery.Gameplay;

public struct PlayerMana : IStructComponent
{
    public int value;
    public int prevValue;

    /// <summary>Below 0: no limit.</summary>
    public int max;
    public int prevMax;

    /// <summary>Less than a whole one: waits until more of the kind comes in.</summary>
    public float part;
}

/// <summary>All gains and payments since mana was last counted; they are applied together, once a tick.</summary>
public struct PlayerManaAdd : IStructComponent
{
    public int value;

    /// <summary>What has been paid of it. It cannot be spent again, whatever comes in meanwhile.</summary>
    public int paid;
}
