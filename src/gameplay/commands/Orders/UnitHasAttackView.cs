namespace Orrery.Gameplay;

public struct UnitHasAttackView : IStructComponent
{
    public Entity entity;
}
