namespace Orrery.Gameplay;

/// <summary>A player's copy of a building as they last saw it.</summary>
public struct IsShadowCopy : IStructComponent
{
    public Entity entity;
    public Entity player;
    public ViewId tessformSourceId;
}
