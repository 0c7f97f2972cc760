using Hollin;

namespace Loam.ECS;

/// <summary>A pointer went down in the world.</summary>
public struct InputPointerDown : IPointerInput
{
    public InputPointerData data;

    public readonly InputEventType eventType => InputEventType.PointerDown;
    public readonly float3 worldPosition => data.worldPosition;
}

/// <summary>A pointer went up.</summary>
public struct InputPointerUp : IPointerInput
{
    public InputPointerData data;

    public readonly InputEventType eventType => InputEventType.PointerUp;
    public readonly float3 worldPosition => data.worldPosition;
}

/// <summary>A pointer went down and up without being dragged.</summary>
public struct InputPointerClick : IPointerInput
{
    public InputPointerData data;

    public readonly InputEventType eventType => InputEventType.PointerClick;
    public readonly float3 worldPosition => data.worldPosition;
}

/// <summary>The second one of two quick clicks at the same position. It also counts as a click.</summary>
public struct InputPointerDoubleClick : IPointerInput
{
    public InputPointerData data;

    public readonly InputEventType eventType => InputEventType.PointerDoubleClick;
    public readonly float3 worldPosition => data.worldPosition;
}

/// <summary>A pressed pointer has moved far enough. The position is that of the press.</summary>
public struct InputPointerDragBegin : IPointerInput
{
    public InputPointerData data;

    public readonly InputEventType eventType => InputEventType.PointerDragBegin;
    public readonly float3 worldPosition => data.worldPosition;
}

/// <summary>A dragged pointer has moved.</summary>
public struct InputPointerDragMove : IPointerInput
{
    public InputPointerData data;

    public readonly InputEventType eventType => InputEventType.PointerDragMove;
    public readonly float3 worldPosition => data.worldPosition;
}

/// <summary>A dragged pointer went up.</summary>
public struct InputPointerDragEnd : IPointerInput
{
    public InputPointerData data;

    public readonly InputEventType eventType => InputEventType.PointerDragEnd;
    public readonly float3 worldPosition => data.worldPosition;
}
