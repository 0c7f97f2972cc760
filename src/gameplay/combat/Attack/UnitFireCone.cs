namespace Orrery.Gameplay;

public struct UnitFireCone : IStructComponent
{
    /// <summary>Opening angle in degrees. Moving units only find targets inside the cone, and attacks on several targets only hit units inside it.</summary>
    public float angle;
}
