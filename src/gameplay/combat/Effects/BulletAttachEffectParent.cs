namespace Orrery.Gameplay;

/// <summary>Whether a bullet's effects follow the shooter or the target.</summary>
public struct BulletAttachEffectParent : IComponentStatic
{
    public bool attachSource;
    public bool attachTarget;
}
