using Loam.ECS;
using Orrery.Common;

namespace Orrery.Gameplay.Common.Components;

/// <summary>A command of a player; its system consumes it in the tick in which it appears.</summary>
public interface IPlayerActionComponent : IStructComponent
{
    /// <summary>The point that the action is about.</summary>
    float3 center { get; }

    bool isValid { get; }
}

public struct PlayerActionCreateUnit : IPlayerActionComponent
{
    public UnitType unitType;
    public int unitSlotId;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => true;
}

public struct PlayerActionCreateOrder : IPlayerActionComponent
{
    public OrderType orderType;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => true;
}

public struct PlayerActionUpgradeBuilding : IPlayerActionComponent
{
    public UnitType targetType;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => true;
}

public struct PlayerActionSelectUnits : IPlayerActionComponent
{
    public Hollin.Bounds bounds;

    public readonly float3 center => bounds.center;
    public readonly bool isValid => true;
}

public struct PlayerActionSelect : IPlayerActionComponent
{
    public float3 position;
    public bool onlyBuildings;

    public readonly float3 center => position;
    public readonly bool isValid => true;
}

public struct PlayerActionMoveAllUnits : IPlayerActionComponent
{
    public float3 position;
    public bool selectedGroupsOnly;

    public readonly float3 center => position;
    public readonly bool isValid => true;
}

public struct PlayerActionMoveUnitEnd : IPlayerActionComponent
{
    public float3 position;
    public float3 positionFrom;

    public readonly float3 center => position;
    public readonly bool isValid => true;
}

public struct LocalPlayerInputAction : IPlayerActionComponent
{
    public float3 position;
    public InputEventType actionType;

    public readonly float3 center => position;
    public readonly bool isValid => true;
}

/// <summary>What the pointer did; the numbers travel between peers.</summary>
public enum InputEventType
{
    Any, PointerDown, PointerUp, PointerClick, PointerDoubleClick, PointerDragBegin, PointerDragMove, PointerDragEnd,
    GesturePitchDown, GesturePitchMove, GesturePitchUp,
}

/// <summary>Event of one tick: an action of the player was accepted.</summary>
public struct HasAnyInput : IStructComponent;
