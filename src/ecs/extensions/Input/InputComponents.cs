using Hollin;

namespace Loam.ECS;

/// <summary>The entity of a player has received input in this tick.</summary>
public struct HasAnyInput : IStructComponent;

/// <summary>On the shared entity: a press counts as input for the battle even if the interface covers it.</summary>
public struct InputAllowUI : IStructComponent
{
    public bool allow;
}

/// <summary>
/// A rule that allows or denies a player's input, on its own entity. Among the rules for a type of input, the one with the highest priority applies.
/// </summary>
public struct InputMask : IStructComponent
{
    public bool allow;
    public Entity player;

    /// <summary>The rule applies to only one side of <see cref="rect"/>. The other side gets the opposite.</summary>
    public bool checkRect;

    /// <summary>Whether that side is the inside.</summary>
    public bool insideRect;

    /// <summary>On the ground, with x and z.</summary>
    public Rect rect;
    public InputEventType inputEventType;
    public int priority;

    public readonly bool Allows(in float3 worldPosition)
    {
        if (!checkRect)
            return allow;
        bool isInside =
            worldPosition.x >= rect.x && worldPosition.x < rect.x + rect.width && worldPosition.z >= rect.y && worldPosition.z < rect.y + rect.height;
        return isInside == insideRect == allow;
    }
}
