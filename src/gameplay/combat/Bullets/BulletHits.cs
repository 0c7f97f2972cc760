namespace Orrery.Gameplay;

/// <summary>Whom the bullet has hit already.</summary>
public struct BulletHits : IStructComponent
{
    public StackArray10<Entity> targets;
}
