using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>An effect that begins where something appears.</summary>
public interface IEffectOnSpawn : IComponentStatic
{
    float Duration { get; }
    float3 Offset { get; }
    Tessform? ViewSource { get; }
}

/// <summary>Shown when the unit or the bullet appears.</summary>
public struct EffectOnSpawn : IEffectOnSpawn
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>From the place of appearance, turned with it.</summary>
    public float3 offset;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly float3 Offset => offset;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>A second one beside <see cref="EffectOnSpawn"/>.</summary>
public struct EffectOnSpawnAddition : IEffectOnSpawn
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>From the place of appearance, turned with it.</summary>
    public float3 offset;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly float3 Offset => offset;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>An effect that a unit shows at a moment of its life.</summary>
public interface IUnitEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    float Duration { get; }
    Tessform? ViewSource { get; }
}

/// <summary>Shown when the building stands.</summary>
public struct EffectOnBuildingComplete : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>Shown when the zone is captured.</summary>
public struct EffectOnCatch : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>Shown when the unit falls.</summary>
public struct EffectOnDestroy : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>Shown when the unit is hit.</summary>
public struct EffectOnHit : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>Shown when the unit is healed.</summary>
public struct EffectOnHeal : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>Shown when the unit stops.</summary>
public struct EffectOnStop : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}

/// <summary>The look of an effect entity itself.</summary>
public struct EffectViewSource : IComponentStatic
{
    public Tessform? viewSource;
}

public struct EffectSound : IStructComponent
{
    public SoundRef sound;
}

/// <summary>What a bullet leaves where it ends.</summary>
public struct BulletOnDestroyEffect : IComponentStatic
{
    public DataConfig? effect;

    /// <summary>Share of the bullet's damage that the effect deals.</summary>
    public float damageRate;
    public SoundRef sound;
}

/// <summary>Whether a bullet's effect goes along with the shooter or the target.</summary>
public struct BulletAttachEffectParent : IComponentStatic
{
    public bool attachSource;
    public bool attachTarget;
}

public struct UnitAudioFire : IComponentStatic
{
    public SoundRef sound;
}

public struct UnitAudioHit : IComponentStatic
{
    public SoundRef sound;
}

public struct UnitAudioDestroy : IComponentStatic
{
    public SoundRef sound;
}

public struct HealInRangePerAttackEffect : IComponentStatic
{
    /// <summary>On those who are healed.</summary>
    public Tessform? viewSourceOther;

    /// <summary>On the healer.</summary>
    public Tessform? viewSourceSelf;

    /// <summary>Seconds.</summary>
    public float duration;
}
