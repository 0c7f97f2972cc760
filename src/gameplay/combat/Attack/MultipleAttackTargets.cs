namespace Orrery.Gameplay;

public struct MultipleAttackTargets : IStructComponent
{
    /// <summary>How many targets the unit attacks at once, up to ten. 0 counts as one.</summary>
    public int maxTargets;
}
