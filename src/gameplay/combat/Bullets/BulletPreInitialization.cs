namespace Orrery.Gameplay;

/// <summary>Event that lasts until the end of the tick: the bullet is new, so its damage can still be changed.</summary>
public struct BulletPreInitialization : IStructComponent
{
    public Entity target;
    public float3 targetPosition;
}
