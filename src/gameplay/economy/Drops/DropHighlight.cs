namespace Orrery.Gameplay;

/// <summary>On a drop zone: where its next box will come down.</summary>
public struct DropHighlight : IStructComponent
{
    public float3 center;

    /// <summary>The sign on the ground; when it is gone, the box comes.</summary>
    public Entity highlight;
}
