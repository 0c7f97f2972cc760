namespace Hollin;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled,
}

/// <summary>A finger on the screen. Positions are in pixels from the window's upper left corner.</summary>
public readonly record struct Touch(int fingerId, float2 position, TouchPhase phase);
