namespace Orrery.Gameplay;

public struct UnitHasMoveView : IStructComponent
{
    public Entity entity;
}
