namespace Orrery.Gameplay;

public struct NameLocalized : IComponentStatic
{
    public TextRef? nameLocalized;
}
