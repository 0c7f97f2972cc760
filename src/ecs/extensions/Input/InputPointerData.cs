using System.ComponentModel;
using Hollin;

namespace Loam.ECS;

public enum InputEventType
{
    Any = 0,
    PointerDown = 1,
    PointerUp = 2,
    PointerClick = 3,
    PointerDoubleClick = 4,
    PointerDragBegin = 5,
    PointerDragMove = 6,
    PointerDragEnd = 7,

    [Browsable(false)]
    GesturePitchDown = 8,

    [Browsable(false)]
    GesturePitchMove = 9,

    [Browsable(false)]
    GesturePitchUp = 10,
}

/// <summary>What one pointer did, and where in the world.</summary>
public struct InputPointerData(int pointerId, float3 worldPosition, float3 pressWorldPosition, InputEventType eventType)
{
    /// <summary>0 to 2: the mouse buttons, or the fingers.</summary>
    public int pointerId = pointerId;
    public float3 worldPosition = worldPosition;

    /// <summary>Where the pointer went down.</summary>
    public float3 pressWorldPosition = pressWorldPosition;
    public InputEventType eventType = eventType;

    public InputPointerData(int pointerId, float3 worldPosition, InputEventType eventType)
        : this(pointerId, worldPosition, worldPosition, eventType) { }
}

/// <summary>
/// Input in both of its forms: a marker of the world in the frame in which it happened, and a component of the player's
/// entity in the tick in which every peer applies it.
/// </summary>
public interface IPointerInput : IMarker, IStructComponent
{
    InputEventType eventType { get; }

    /// <summary>Where it counts as having happened.</summary>
    float3 worldPosition { get; }
}
