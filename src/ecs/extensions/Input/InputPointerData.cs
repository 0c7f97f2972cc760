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

/// <summary>The input of a pointer, with its position in the world.</summary>
public struct InputPointerData(int pointerId, float3 worldPosition, float3 pressWorldPosition, InputEventType eventType)
{
    /// <summary>0 to 2 for the mouse buttons or fingers.</summary>
    public int pointerId = pointerId;
    public float3 worldPosition = worldPosition;

    /// <summary>Position of the press.</summary>
    public float3 pressWorldPosition = pressWorldPosition;
    public InputEventType eventType = eventType;

    public InputPointerData(int pointerId, float3 worldPosition, InputEventType eventType)
        : this(pointerId, worldPosition, worldPosition, eventType) { }
}

/// <summary>
/// An input event. It is a marker of the world in the frame in which it occurs, and a component of the player's entity in the tick in which all peers
/// apply it.
/// </summary>
public interface IPointerInput : IMarker, IStructComponent
{
    InputEventType eventType { get; }

    /// <summary>The position at which the input takes effect.</summary>
    float3 worldPosition { get; }
}
