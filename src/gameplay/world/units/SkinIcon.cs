using Loam.ECS;

namespace Orrery.Gameplay;

public struct SkinIcon : IComponentStatic
{
    public string icon;
}
