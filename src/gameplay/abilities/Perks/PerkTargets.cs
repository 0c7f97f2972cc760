namespace Orrery.Gameplay;

static class PerkTargets
{
    public static bool Accepts(in Entity target, TargetFilterType filter)
    {
        bool isBuilding = target.Has<IsBuilding>();
        return ((filter & TargetFilterType.OnlyForBuildings) == 0 || isBuilding)
            && ((filter & TargetFilterType.OnlyUnits) == 0 || !isBuilding)
            && ((filter & TargetFilterType.OnlyUnarmored) == 0 || !(target.Read<UnitArmorRuntime>().value > 0f));
    }

    /// <summary>The damage has no owner, so no player is rewarded for it.</summary>
    public static void AddDamage(in Entity unit, float damage) =>
        UnitUtils.AddDamage(
            in unit,
            damage,
            sourceUnitType: 0,
            Entity.Empty,
            piercingDamageCoefficient: 0f,
            armorDamageAmplifyAddition: 0f,
            visualHitSizeAddition: 0f,
            isAoeDamage: false
        );
}
