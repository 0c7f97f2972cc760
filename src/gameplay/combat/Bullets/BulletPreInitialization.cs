namespace Orrery.Gameplay;

/// <summary>Event until the end of the tick: the bullet has just been made, its damage can still be changed.</summary>
public struct BulletPreInitialization : IStructComponent
{
    public Entity target;
    public float3 targetPosition;
}
