namespace Orrery.Gameplay;

public struct PlayerActionSelect : IPlayerActionComponent
{
    public float3 position;
    public bool onlyBuildings;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(position);
}
