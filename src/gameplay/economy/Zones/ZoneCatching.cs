using Loam.ECS;

namespace Orrery.Gameplay.Common.Components
{
    /// <summary>On a player: how fast he takes zones.</summary>
    public struct ZoneCatchTimeModifier : IStructComponent
    {
        /// <summary>Factor on the time. Above 0.</summary>
        public float timeMultiplier;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.BuildingsAvoidCatchFlag.Components
{
    /// <summary>For one tick: nobody takes the zone in which this stands.</summary>
    public struct AvoidCatchFlag : IStructComponent;
}
