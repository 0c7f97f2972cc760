namespace Orrery.Gameplay;

public struct UnitFireCone : IStructComponent
{
    /// <summary>Degrees in which a unit on the move finds targets, and in which a blow at several reaches them.</summary>
    public float angle;
}
