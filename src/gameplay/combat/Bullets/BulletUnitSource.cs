namespace Orrery.Gameplay;

public struct BulletUnitSource : IStructComponent
{
    public Entity unitSource;
    public int unitSourceType;
}
