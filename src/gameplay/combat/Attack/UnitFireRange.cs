namespace Orrery.Gameplay;

public struct UnitFireRange : IStructComponent
{
    /// <summary>The unit's attack range, in world units.</summary>
    public float value;
}

public struct UnitFireRangeRuntime : IStructComponent
{
    public float value;
}
