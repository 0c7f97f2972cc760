namespace Orrery.Gameplay;

public struct PlayerActionCreateOrder : IPlayerActionComponent
{
    public OrderType orderType;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(position);
}
