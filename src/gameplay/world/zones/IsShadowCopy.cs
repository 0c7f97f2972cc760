namespace Orrery.Gameplay;

/// <summary>The last-seen copy of a building, for one player.</summary>
public struct IsShadowCopy : IStructComponent
{
    public Entity entity;
    public Entity player;
    public ViewId tessformSourceId;
}
