namespace Orrery.Gameplay;

public struct PlayerActionUpgradeBuilding : IPlayerActionComponent
{
    public UnitType targetType;
    public float3 position;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(position);
}
