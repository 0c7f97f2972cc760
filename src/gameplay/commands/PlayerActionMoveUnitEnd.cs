namespace Orrery.Gameplay;

public struct PlayerActionMoveUnitEnd : IPlayerActionComponent
{
    public float3 position;
    public float3 positionFrom;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(position) && IPlayerActionComponent.IsValidPosition(positionFrom);
}
