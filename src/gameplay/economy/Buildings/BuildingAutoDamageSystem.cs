namespace Orrery.Gameplay;

public sealed class BuildingAutoDamageSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-BuildingAutoDamageSystem").With<AutoDamageOnNoResource>().Push();

    public void AdvanceTick(in Entity building, in float deltaTime)
    {
        var rule = building.Read<AutoDamageOnNoResource>();
        var owner = UnitUtils.GetOwner(in building);
        if (!owner.IsAlive() || owner.Read<ResourceMiningTimer>().value < rule.noMiningTime)
            return;
        ref float timer = ref building.Get<AutoDamageTimer>().timer;
        timer -= deltaTime;
        if (timer > 0f)
            return;
        timer = rule.damageTime;
        UnitUtils.AddDamage(
            in building,
            rule.damageValue,
            building.Read<UnitTypeRuntime>().unitType,
            in owner,
            piercingDamageCoefficient: 0f,
            armorDamageAmplifyAddition: 0f,
            visualHitSizeAddition: 0f,
            isAoeDamage: false
        );
    }
}
