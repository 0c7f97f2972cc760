namespace Orrery.Gameplay;

/// <summary>The owner gets mana when the unit is damaged.</summary>
public struct UnitManaForDamage : IStructComponent
{
    /// <summary>Damage per payment, regardless of armour. Must be above 0.</summary>
    public int everyDamage;

    /// <summary>Mana per payment.</summary>
    public int mana;
}
