namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the bullet starts to fly.</summary>
public struct BulletInitialization : IStructComponent
{
    public Entity target;
    public float3 targetPosition;
}
