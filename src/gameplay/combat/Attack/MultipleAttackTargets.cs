namespace Orrery.Gameplay;

public struct MultipleAttackTargets : IStructComponent
{
    /// <summary>How many the unit attacks at once, ten at most. 0 is one.</summary>
    public int maxTargets;
}
