namespace Orrery.Gameplay;

public struct OrderData : IStructComponent
{
    /// <summary>How many units follow the order; it ends with the last.</summary>
    public int units;
    public Entity manualTarget;
    public float3 targetPos;
    public OrderType orderType;
}
