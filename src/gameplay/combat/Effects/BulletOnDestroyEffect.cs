namespace Orrery.Gameplay;

/// <summary>What a bullet leaves where it ends.</summary>
public struct BulletOnDestroyEffect : IComponentStatic
{
    public DataConfig? effect;

    /// <summary>Share of the bullet's damage that the effect deals.</summary>
    public float damageRate;
    public SoundRef sound;
}
