namespace Orrery.Gameplay;

/// <summary>Applies the damage multipliers that skills have added to a new bullet as child entities. Several multipliers are multiplied.</summary>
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
