namespace Orrery.Gameplay;

/// <summary>
/// Makes units fight: finds targets, keeps the rhythm of shots, and turns hits into wounds. Must come after movement, which
/// stops whoever has no path, and before the path search.
/// </summary>
public sealed class UnitAttackFeature : PausingFeature
{
    /// <summary>Raised on a unit that fires.</summary>
    public GlobalEvent? onFireSoundEvent;

    /// <summary>Raised on a unit that is hurt.</summary>
    public GlobalEvent? onHitSoundEvent;

    /// <summary>World units around the end of a drag in which an enemy is meant by it.</summary>
    public float snapDistanceToTarget = 10f;

    /// <summary>How models lean, in degrees. With the next three it decides where shots begin.</summary>
    public float3 unitModelRotationEuler = new(-40f, 0f, 0f);

    /// <summary>How the stage on which models stand leans, in degrees.</summary>
    public float3 unitContainerRotationEuler = new(60f, 0f, 0f);

    /// <summary>On how far ahead of a unit its shots begin.</summary>
    public float attackScale = 0.1f;

    /// <summary>Up, for things that are drawn upright.</summary>
    public float3 unitUp { get; private set; }

    /// <summary>Knows where all possible targets stand in this tick, from the target search on until something moves them.</summary>
    internal TargetSearch search { get; } = new();

    protected override void OnConstruct()
    {
        unitUp = quaternion.Euler(unitContainerRotationEuler) * float3.up;
        AddSystem<ResetAttackOnMoveSystem>();
        AddSystem<FastSearchTargetSystemV2>();
        AddSystem<MultiplyAttackCooldownSystem>();
        AddSystem<AttackTargetInRangeSystem>();
        // Wounds before hits: until the next tick, skills and perks may change what a hit does.
        AddSystem<ApplyDamageSystem>();
        AddSystem<ApplyHitsSystem>();
        AddSystem<ManualAttackTargetFollowSystem>();
        AddSystem<ManualAttackTargetSystem>();
        AddSystem<ManualAttackTargetUpdateSystem>();
        AddSystem<ManualAttackTargetResetSystem>();
        AddSystem<UnitFirstCooldownUpdateSystem>();
    }

    /// <param name="lookRotation">Where the unit faces.</param>
    /// <param name="offset">The muzzle in the unit's own directions.</param>
    public float3 GetBulletStartPoint(float3 position, quaternion lookRotation, float3 offset)
    {
        var muzzle = quaternion.Euler(unitModelRotationEuler) * (lookRotation * offset);
        muzzle.z *= attackScale;
        return position + quaternion.Euler(unitContainerRotationEuler) * muzzle;
    }
}
