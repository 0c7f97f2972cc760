using Loam.ECS;

namespace Orrery.Gameplay;

public struct UnitFireCone : IStructComponent
{
    /// <summary>Opening of the attack cone in degrees, as it is drawn.</summary>
    public float angle;
}
