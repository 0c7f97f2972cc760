namespace Orrery.Gameplay;

public struct UnitHasOrder : IStructComponent
{
    public Entity entity;

    /// <summary>The unit's own position within the order.</summary>
    public float3 targetPos;
    public bool allowRetarget;
}

public struct UnitHasOrderGroup : IStructComponent
{
    public Entity orderView;
}
