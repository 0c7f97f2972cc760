namespace Orrery.Gameplay;

/// <summary>What the unit shoots.</summary>
public struct BulletData : IComponentStatic
{
    public DataConfig? config;

    /// <summary>Nearer shots show no flight.</summary>
    public float minVisualSpawnDistance;
}
