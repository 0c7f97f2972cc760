namespace Orrery.Gameplay;

public struct UnitDamageResourceRuntime : IStructComponent
{
    /// <summary>Damage for which the owner hasn't got mana yet.</summary>
    public float damage;
}
