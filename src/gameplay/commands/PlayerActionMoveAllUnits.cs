namespace Orrery.Gameplay;

public struct PlayerActionMoveAllUnits : IPlayerActionComponent
{
    public float3 position;
    public bool selectedGroupsOnly;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(position);
}
