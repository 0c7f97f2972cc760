using Loam.ECS;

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

public struct UnitFireMinRange : IStructComponent
{
    /// <summary>Nearer targets are left alone.</summary>
    public float value;
}

public struct UnitFireCone : IStructComponent
{
    /// <summary>Opening of the attack cone in degrees, as it is drawn.</summary>
    public float angle;
}

public struct UnitMovementLayer : IStructComponent
{
    /// <summary>Where the unit moves.</summary>
    public Layer value;
}

public struct UnitMovementLayerRuntime : IStructComponent
{
    public Layer value;
}

public struct UnitAttackLayer : IStructComponent
{
    /// <summary>What the unit can hit; its bullets take it over.</summary>
    public Layer value;
}
