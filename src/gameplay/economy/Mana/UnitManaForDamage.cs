namespace Orrery.Gameplay;

/// <summary>Consoles the owner for what the unit suffers.</summary>
public struct UnitManaForDamage : IStructComponent
{
    /// <summary>Damage for one payment, armour not counted. Above 0.</summary>
    public int everyDamage;

    /// <summary>Mana of one payment.</summary>
    public int mana;
}
