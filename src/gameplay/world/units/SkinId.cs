namespace Orrery.Gameplay;

public struct SkinId : IComponentStatic
{
    public int id;
}
