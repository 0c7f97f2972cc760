using Loam.ECS;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.AutoHitZone.Components;

public struct AutoHitTimer : IStructComponent
{
    /// <summary>Seconds until the zone hits again.</summary>
    public float value;
}
