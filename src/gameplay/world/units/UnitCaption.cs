namespace Orrery.Gameplay;

public struct UnitCaption : IComponentStatic
{
    public TextRef? caption;
}
