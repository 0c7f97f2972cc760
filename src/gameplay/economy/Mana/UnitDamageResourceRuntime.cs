namespace Orrery.Gameplay;

public struct UnitDamageResourceRuntime : IStructComponent
{
    /// <summary>Damage that has not been paid for yet.</summary>
    public float damage;
}
