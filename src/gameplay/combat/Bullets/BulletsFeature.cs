namespace Orrery.Gameplay;

/// <summary>
/// Carries attacks to their targets; blows are shots that arrive at once. A shot flies to where its target stood and hits it
/// wherever it is by then.
/// </summary>
public sealed class BulletsFeature : PausingFeature
{
    /// <summary>Seconds that a bullet stays after its hit, for its trail.</summary>
    public float bulletLifetime;

    /// <summary>How far above a target's feet bullets arrive, in world units.</summary>
    public float bulletTargetYOffset;

    /// <summary>Share of the flight after which a bullet is drawn over everything on the ground.</summary>
    public float bulletLayerSwitchDistanceRatio;

    protected override void OnConstruct()
    {
        AddSystem<BulletInitializationSystem>();
        AddSystem<BulletMultiplyDamageSystem>();
        AddSystem<BulletDamageSystem>();
        AddSystem<BulletFlySystem>();
    }
}

/// <summary>Shows new shots. Must come after the attack, whose bullets can be seen as new only until the tick ends.</summary>
public sealed class BulletsPostFeature : Feature
{
    protected override void OnConstruct() => AddSystem<BulletSpawnVisualEffectSystem>();
}
