namespace Orrery.Gameplay;

/// <summary>Takes up what skills have hung below a new bullet. Multipliers multiply.</summary>
public sealed class BulletMultiplyDamageSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-BulletMultiplyDamageSystem").With<UnitDamageMultiplier>().Push();

    public void AdvanceTick(in Entity multiplier, in float deltaTime)
    {
        var bullet = multiplier.ReadParent();
        if (bullet.IsAlive() && bullet.Has<BulletInitialization>() && bullet.Has<UnitDamageRuntime>())
            BulletUtils.MultiplyDamage(in bullet, multiplier.Read<UnitDamageMultiplier>().multiplier);
    }
}
