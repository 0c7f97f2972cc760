namespace Orrery.Gameplay;

public struct SkinIcon : IComponentStatic
{
    public string icon;
}
