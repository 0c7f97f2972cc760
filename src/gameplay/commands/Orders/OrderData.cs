namespace Orrery.Gameplay;

public struct OrderData : IStructComponent
{
    /// <summary>Number of units that follow the order. It is removed with the last one.</summary>
    public int units;
    public Entity manualTarget;
    public float3 targetPos;
    public OrderType orderType;
}
