namespace Orrery.Gameplay;

/// <summary>Activates the perk for new bullets of the unit, depending on their estimated damage.</summary>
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
