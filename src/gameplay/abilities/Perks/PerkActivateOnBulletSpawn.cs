namespace Orrery.Gameplay;

/// <summary>Acts on a new shot of the unit, by the damage that it may do.</summary>
public struct PerkActivateOnBulletSpawn : IComponentStatic
{
    public TriggerDamageType triggerDamageType;
    public float triggerDamageValue;
}

public enum TriggerDamageType
{
    GreaterThan,
    LowerThan,
}
