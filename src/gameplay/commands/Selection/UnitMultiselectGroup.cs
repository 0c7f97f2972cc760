namespace Orrery.Gameplay;

public struct UnitMultiselectGroup : IStructComponent
{
    public Entity group;
}
