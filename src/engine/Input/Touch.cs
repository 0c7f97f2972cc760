namespace Hollin;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled,
}

/// <summary>One finger. Positions are pixels from the window's top left corner.</summary>
public readonly record struct Touch(int fingerId, float2 position, TouchPhase phase);
