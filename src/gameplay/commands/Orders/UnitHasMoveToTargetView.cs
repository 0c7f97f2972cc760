namespace Orrery.Gameplay;

public struct UnitHasMoveToTargetView : IStructComponent
{
    public Entity entity;
}
