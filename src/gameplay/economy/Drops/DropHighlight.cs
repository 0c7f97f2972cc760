namespace Orrery.Gameplay;

/// <summary>On a drop zone: marks where its next box will land.</summary>
public struct DropHighlight : IStructComponent
{
    public float3 center;

    /// <summary>The mark on the ground. When it is removed, the box appears.</summary>
    public Entity highlight;
}
