using Loam.ECS;

namespace Orrery.Gameplay;

public struct PlayerMana : IStructComponent
{
    public int value;
    public int prevValue;

    /// <summary>Below 0: no limit.</summary>
    public int max;
    public int prevMax;
}

/// <summary>All gains and payments since mana was last counted; they are applied together, once a tick.</summary>
public struct PlayerManaAdd : IStructComponent
{
    public int value;

    /// <summary>What has been paid of it. It cannot be spent again, whatever comes in meanwhile.</summary>
    public int paid;
}

public struct AddMaxMana : IStructComponent
{
    /// <summary>What an active building adds to its owner's limit.</summary>
    public int value;
}

public struct ManaCost : IComponentStatic
{
    /// <summary>Mana for one card.</summary>
    public int cost;
}

/// <summary>Consoles the owner for what the unit suffers.</summary>
public struct UnitManaForDamage : IStructComponent
{
    /// <summary>Damage for one payment, armour not counted. Above 0.</summary>
    public int everyDamage;

    /// <summary>Mana of one payment.</summary>
    public int mana;
}

public struct UnitDamageResourceRuntime : IStructComponent
{
    /// <summary>Damage that has not been paid for yet.</summary>
    public float damage;
}
