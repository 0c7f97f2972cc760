namespace Orrery.Gameplay;

public sealed class UnitGlobalUpgradeSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-UnitGlobalUpgradeSystem").With<IsUnit>().With<GlobalUpgrades>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime) =>
        UnitUtils.CheckGlobalUpgrades(in unit, this.GetFeature<UnitsFeature>()!.allBuildingsActive, unit.Read<GlobalUpgrades>().buildingType);
}
