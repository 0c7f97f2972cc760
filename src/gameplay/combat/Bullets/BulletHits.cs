namespace Orrery.Gameplay;

/// <summary>The units that the bullet has hit.</summary>
public struct BulletHits : IStructComponent
{
    public StackArray10<Entity> targets;
}
