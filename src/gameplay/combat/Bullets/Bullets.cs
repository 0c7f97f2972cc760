using Loam.ECS;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.Bullets.Components
{
    /// <summary>Event until the end of the tick: the bullet has just been made, its damage can still be changed.</summary>
    public struct BulletPreInitialization : IStructComponent
    {
        public Entity target;
        public float3 targetPosition;
    }

    /// <summary>Event of one tick: the bullet starts to fly.</summary>
    public struct BulletInitialization : IStructComponent
    {
        public Entity target;
        public float3 targetPosition;
    }

    public struct BulletUnitSource : IStructComponent
    {
        public Entity unitSource;
        public int unitSourceType;
    }

    public struct BulletTarget : IStructComponent
    {
        public float3 startPos;
        public float3 targetPos;
        public Entity target;
    }

    public struct IsBulletReflected : IStructComponent;
}

namespace Orrery.Gameplay.Common.Components
{
    /// <summary>Whom the bullet has hit already.</summary>
    public struct BulletHits : IStructComponent
    {
        public StackArray10<Entity> targets;
    }
}
