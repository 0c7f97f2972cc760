using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsEffect : IStructComponent;

/// <summary>Event of one tick: an effect begins.</summary>
public struct EffectInitialization : IStructComponent
{
    public float3 position;
    public float lifetime;
    public ViewId viewSourceId;
}

public struct EffectLifetime : IStructComponent
{
    public float value;
}

public struct EffectResetLocalPosition : IStructComponent;

/// <summary>The bullet has shown its first effect.</summary>
public struct EffectOnSpawnOnce : IStructComponent;
