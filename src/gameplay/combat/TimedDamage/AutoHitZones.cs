using Loam.ECS;

namespace Orrery.Gameplay.Common.Components
{
    public struct AutoHitZone : IStructComponent
    {
        /// <summary>Seconds between two hits.</summary>
        public float hitTime;
        /// <summary>World units.</summary>
        public float range;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.AutoHitZone.Components
{
    public struct AutoHitTimer : IStructComponent
    {
        /// <summary>Seconds until the zone hits again.</summary>
        public float value;
    }
}
