namespace Orrery.Gameplay;

public struct BulletTarget : IStructComponent
{
    public float3 startPos;
    public float3 targetPos;
    public Entity target;
}
