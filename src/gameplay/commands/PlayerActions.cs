using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>A command of a player; its system consumes it in the tick in which it appears.</summary>
public interface IPlayerActionComponent : IStructComponent
{
    /// <summary>The point that the action is about.</summary>
    float3 center { get; }

    /// <summary>False for places that are no places: they come from other machines.</summary>
    bool isValid { get; }

    // Far beyond any map; sums and squares of greater numbers would end as infinity in the path search.
    static bool IsPlace(in float3 point) => math.dot(point, point) < 1e8f;
}

public struct PlayerActionCreateUnit : IPlayerActionComponent
{
    public UnitType unitType;
    public int unitSlotId;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(position);
}

public struct PlayerActionCreateOrder : IPlayerActionComponent
{
    public OrderType orderType;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(position);
}

public struct PlayerActionUpgradeBuilding : IPlayerActionComponent
{
    public UnitType targetType;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(position);
}

public struct PlayerActionSelectUnits : IPlayerActionComponent
{
    public Hollin.Bounds bounds;

    public readonly float3 center => bounds.center;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(bounds.center) && IPlayerActionComponent.IsPlace(bounds.extents);
}

public struct PlayerActionSelect : IPlayerActionComponent
{
    public float3 position;
    public bool onlyBuildings;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(position);
}

public struct PlayerActionMoveAllUnits : IPlayerActionComponent
{
    public float3 position;
    public bool selectedGroupsOnly;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(position);
}

public struct PlayerActionMoveUnitEnd : IPlayerActionComponent
{
    public float3 position;
    public float3 positionFrom;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(position) && IPlayerActionComponent.IsPlace(positionFrom);
}

public struct LocalPlayerInputAction : IPlayerActionComponent
{
    public float3 position;
    public InputEventType actionType;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsPlace(position);
}
