namespace Orrery.Gameplay;

public struct Owner : IStructComponent
{
    public Entity player;
}

/// <summary>Event that lasts for one tick: the entity has a new owner.</summary>
public struct OwnerChangedEvent : IStructComponent
{
    public Entity oldOwner;
    public Entity newOwner;
}
