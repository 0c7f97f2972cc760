namespace Orrery.Gameplay;

public struct UnitBlueprint : IComponentStatic
{
    public Tessform? source;
}
