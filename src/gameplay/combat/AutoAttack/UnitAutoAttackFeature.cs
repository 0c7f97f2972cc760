namespace Orrery.Gameplay;

/// <summary>Idle units go for enemies that come near, and back to where they were when that leads too far.</summary>
public sealed class UnitAutoAttackFeature : PausingFeature
{
    /// <summary>World units from where a chase began at which it ends.</summary>
    public float autoAttackMaxRange = 10f;

    protected override void OnConstruct()
    {
        AddSystem<AutoMoveToTargetSystemV2>();
        AddSystem<AutoMoveReturnSystem>();
    }
}
