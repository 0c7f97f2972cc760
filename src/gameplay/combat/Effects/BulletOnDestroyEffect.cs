namespace Orrery.Gameplay;

/// <summary>The effect that a bullet leaves behind where it ends.</summary>
public struct BulletOnDestroyEffect : IComponentStatic
{
    public DataConfig? effect;

    /// <summary>Share of the bullet's damage that the effect deals.</summary>
    public float damageRate;
    public SoundRef sound;
}
