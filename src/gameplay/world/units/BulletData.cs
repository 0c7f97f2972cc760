namespace Orrery.Gameplay;

/// <summary>The bullet that the unit fires.</summary>
public struct BulletData : IComponentStatic
{
    public DataConfig? config;

    /// <summary>For targets closer than this, the bullet's flight isn't shown.</summary>
    public float minVisualSpawnDistance;
}
