using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Idle units go for enemies that come near, and back to where they were when that leads too far.</summary>
public sealed class UnitAutoAttackFeature : Feature
{
    /// <summary>World units from where a chase began at which it ends.</summary>
    public float autoAttackMaxRange = 10f;

    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>();

    protected override void OnConstruct()
    {
        AddSystem<AutoMoveToTargetSystemV2>();
        AddSystem<AutoMoveReturnSystem>();
    }
}
