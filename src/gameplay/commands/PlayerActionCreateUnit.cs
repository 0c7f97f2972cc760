namespace Orrery.Gameplay;

public struct PlayerActionCreateUnit : IPlayerActionComponent
{
    public UnitType unitType;
    public int unitSlotId;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(position);
}
