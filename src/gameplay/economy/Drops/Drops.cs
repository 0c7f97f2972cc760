using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>On a drop zone: where its next box will come down.</summary>
public struct DropHighlight : IStructComponent
{
    public float3 center;

    /// <summary>The sign on the ground; when it is gone, the box comes.</summary>
    public Entity highlight;
}

public struct DropData : IStructComponent
{
    /// <summary>Mana in the box.</summary>
    public int manaValue;
}

/// <summary>The unit takes the boxes that it comes by.</summary>
public struct IsUnitCanTakeDrop : IStructComponent;
