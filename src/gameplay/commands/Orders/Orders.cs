using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsOrder : IStructComponent;

public struct OrderData : IStructComponent
{
    /// <summary>How many units follow the order; it ends with the last.</summary>
    public int units;
    public Entity manualTarget;
    public float3 targetPos;
    public OrderType orderType;
}

public struct UnitHasOrder : IStructComponent
{
    public Entity entity;

    /// <summary>The unit's own place within the order.</summary>
    public float3 targetPos;
    public bool allowRetarget;
}

/// <summary>Event of one tick: the unit joined an order.</summary>
public struct CreateOrderNew : IStructComponent;

/// <summary>The unit waits for the end of the drag that orders it.</summary>
public struct PlayerOrderGroupWait : IStructComponent
{
    public Entity rectEntity;
    public OrderType orderType;
    public float3 lastTargetPos;
    public bool isSingle;
    public Entity targetEntity;
    public bool oneFirst;
}

public struct UnitHasOrderGroup : IStructComponent
{
    public Entity orderView;
}

public struct UnitHasAttackView : IStructComponent
{
    public Entity entity;
}

public struct UnitHasMoveView : IStructComponent
{
    public Entity entity;
}

public struct UnitHasMoveToTargetView : IStructComponent
{
    public Entity entity;
}
