namespace Orrery.Gameplay;

public struct UnitFireRange : IStructComponent
{
    /// <summary>How far the unit attacks, in world units.</summary>
    public float value;
}

public struct UnitFireRangeRuntime : IStructComponent
{
    public float value;
}
