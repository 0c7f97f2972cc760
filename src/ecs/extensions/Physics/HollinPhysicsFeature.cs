using Hollin;

namespace Loam.ECS;

/// <summary>
/// Moves bodies by the laws of mechanics. The result follows from the components alone, so it survives rollbacks, but it is
/// the same only on machines of one kind: peers of a battle need another way to agree.
/// </summary>
public sealed class HollinPhysicsFeature : Feature
{
    public float3 gravity = new(0f, -9.8f, 0f);

    /// <summary>Makes an entity for each pair of bodies that touch.</summary>
    public bool sendCollisionEvents;

    /// <summary>Makes an entity for each pair of bodies of which one is a trigger.</summary>
    public bool sendTriggerEvents;

    protected override void OnConstruct() => AddSystem<BuildPhysicsWorldSystem>();
}
