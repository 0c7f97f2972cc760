namespace Orrery.Gameplay;

public struct BulletPoint : IStructComponent
{
    /// <summary>The muzzle's position relative to the unit; z is forward.</summary>
    public float3 offset;
}
