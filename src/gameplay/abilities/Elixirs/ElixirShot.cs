namespace Orrery.Gameplay;

/// <summary>
/// The properties of a shot by which elixirs are filtered. Estimating its damage takes random numbers from the world, so this is created once for all
/// elixirs of the player.
/// </summary>
readonly struct ElixirShot(in Entity bullet, in Entity target)
{
    readonly UnitPlayableType sourceKind = UnitNumericTypeUtils.GetUnitPlayableType(bullet.Read<BulletUnitSource>().unitSourceType);
    readonly UnitPlayableType targetKind = UnitNumericTypeUtils.GetUnitPlayableType(target.Read<UnitTypeRuntime>().unitType);
    readonly Layer targetLayer = target.Read<UnitMovementLayer>().value;
    readonly DamageType targetFights = ElixirsFeature.GetDamageType(in target);
    readonly bool isBlow = bullet.Read<Speed>().value <= 0f;
    readonly float damage = PerkActivateOnBulletSpawnSystem.EstimateDamage(in bullet, in target);

    public bool Passes(in ElixirShotFilter filter) =>
        (filter.sourceUnitPlayableType & sourceKind) != 0
        && (filter.targetUnitPlayableType & targetKind) != 0
        && (filter.targetUnitLayer & targetLayer) != 0
        && (filter.targetUnitDamageType & targetFights) != 0
        && !(filter.onlyThroughTheAir && isBlow)
        && filter.damageFilterType switch
        {
            DamageFilterType.None => true,
            DamageFilterType.GreaterThan => damage > filter.damageFilterValue,
            DamageFilterType.LowerThan => damage < filter.damageFilterValue,
            _ => false,
        };
}
