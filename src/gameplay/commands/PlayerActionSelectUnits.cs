namespace Orrery.Gameplay;

public struct PlayerActionSelectUnits : IPlayerActionComponent
{
    public Hollin.Bounds bounds;

    public readonly float3 center => bounds.center;
    public readonly bool isValid => IPlayerActionComponent.IsValidPosition(bounds.center) && IPlayerActionComponent.IsValidPosition(bounds.extents);
}
