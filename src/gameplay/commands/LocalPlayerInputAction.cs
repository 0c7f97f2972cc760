namespace Orrery.Gameplay;

public struct LocalPlayerInputAction : IPlayerActionComponent
{
    public float3 position;
    public InputEventType actionType;

    public readonly float3 center => position;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(position);
}
