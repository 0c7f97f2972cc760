namespace Orrery.Gameplay;

/// <summary>Whether a bullet's effect goes along with the shooter or the target.</summary>
public struct BulletAttachEffectParent : IComponentStatic
{
    public bool attachSource;
    public bool attachTarget;
}
