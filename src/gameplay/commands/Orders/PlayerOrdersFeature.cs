namespace Orrery.Gameplay;

/// <summary>
/// Turns move commands into orders. An order is an entity that bundles the units of one command and remembers where they go.
/// Group moves must come before this feature, the single unit's move after it.
/// </summary>
public sealed class PlayerOrdersFeature : PausingFeature
{
    /// <summary>Raised on the order.</summary>
    public GlobalEvent? onGameplayMoveUnitsOrder;

    /// <inheritdoc cref="onGameplayMoveUnitsOrder"/>
    public GlobalEvent? onGameplayAttackUnitsOrder;

    /// <summary>World units between neighbours of a group that arrives.</summary>
    public float unitInGroupDistance = 10f;

    /// <summary>The distance that a healer keeps to a unit that it can't heal now, as a share of its range.</summary>
    public float healerRangeFactor = 0.5f;

    public Filter allOrders { get; private set; }

    /// <summary>Units that have just been sent by a group move.</summary>
    public Filter playerOrderGroup { get; private set; }

    protected override void OnConstruct()
    {
        allOrders = Filter.Create("PlayerOrders-AllOrder").With<IsOrder>().Push();
        playerOrderGroup = Filter.Create("PlayerOrders").With<UnitHasOrderGroup>().With<IsActiveForPlayerCommands>().Push();
        AddSystem<MoveAllUnitsSystem>();
        AddSystem<PlayerOrderDragEndSystem>();
        AddSystem<PlayerOrderUpdatePositionSystem>();
        AddSystem<UnitOnStopRemoveOrderSystem>();
        AddSystem<UnitOnDestroyRemoveOrderSystem>();
        AddSystem<UnitAttackOrderUpdateSystem>();
        AddSystem<MarchTogetherSystem>();
        AddSystem<UnitHealerContinueFollowTargetSystem>();
        AddSystem<UnitDestroyOrderAttackEffectSystem>();
        AddSystem<UnitDestroyOrderAttackHoldEffectSystem>();
        AddSystem<UnitDestroyOrderMoveEffectSystem>();
        AddSystem<UnitDestroyOrderMoveToTargetEffectSystem>();
    }
}
