using Hollin;

namespace Loam.ECS;

/// <summary>The player's entity got some input in this tick.</summary>
public struct HasAnyInput : IStructComponent;

/// <summary>On the shared entity: pointers go down in the world also where the interface covers it.</summary>
public struct InputAllowUI : IStructComponent
{
    public bool allow;
}

/// <summary>
/// A rule on an entity of its own that allows or denies a player's input. Of the rules for a kind of input the one with the
/// greatest priority decides.
/// </summary>
public struct InputMask : IStructComponent
{
    public bool allow;
    public Entity player;

    /// <summary>The rule is about one side of <see cref="rect"/> only; the other side gets the opposite.</summary>
    public bool checkRect;

    /// <summary>That side is the inside.</summary>
    public bool insideRect;

    /// <summary>On the ground: x and z.</summary>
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
