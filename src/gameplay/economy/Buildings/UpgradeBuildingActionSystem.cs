namespace Orrery.Gameplay;

/// <summary>Checks construction commands of players. If a command is valid, takes the mana and starts the work; otherwise, reports why not.</summary>
public sealed class UpgradeBuildingActionSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-UpgradeBuildingActionSystem").With<IsActive>().With<PlayerActionUpgradeBuilding>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        var action = player.Read<PlayerActionUpgradeBuilding>();
        var building = GetFeature<PlayerUpgradeBuildingFeature>().GetBuilding(in player, action.position);
        if (!building.IsAlive())
            return;
        var plan = BuildingPlan.Make(in player, in building, action.targetType, GetFeature<UnitsFeature>());
        if (plan.refusal != BuildingRefusal.None || !PlayerUtils.SubtractMana(in player, plan.cost))
            Refuse(in player, plan.refusal);
        else if (plan.isLevelUp)
            BeginLevel(in player, in building, in plan);
        else
            Replace(in player, in building, in plan);
    }

    void Refuse(in Entity player, BuildingRefusal refusal)
    {
        var feature = GetFeature<PlayerUpgradeBuildingFeature>();
        if (feature.silentOnFail && refusal != BuildingRefusal.BuildingOnce)
            return;
        switch (refusal)
        {
            case BuildingRefusal.BuildingOnce or BuildingRefusal.NotOffered or BuildingRefusal.Restricted or BuildingRefusal.NothingToMine:
                feature.onBuildingWrongPlace?.Execute(in player);
                break;
            case BuildingRefusal.NoMana:
                feature.onBuildingNoMana?.Execute(in player);
                break;
        }
    }

    void BeginLevel(in Entity player, in Entity building, in BuildingPlan plan)
    {
        building.Set(
            new BuildingUpgradeInProgress
            {
                time = plan.time,
                timer = plan.time,
                sourceType = building.Read<UnitTypeComponent>().unitType,
                targetType = plan.targetType,
                owner = player,
                isUpgrade = !plan.isRepair,
            }
        );
        if (!plan.isRepair)
            building.Set(new BuildingWorkBegun(), ComponentLifetime.NotifyAllSystems);
        GetFeature<PlayerUpgradeBuildingFeature>().onBuildingStartUpgrade?.Execute(in building);
    }

    void Replace(in Entity player, in Entity building, in BuildingPlan plan)
    {
        var units = GetFeature<UnitsFeature>();
        bool isUpgrade = BuildingPlan.FindOffer(in building, plan.targetType, out var offer) && offer.convertMode == ConvertMode.Upgrade;
        var item = new UnitUpgrades.Item
        {
            mana = plan.cost,
            time = plan.time,
            unitType = plan.targetType,
        };
        var created = SpawnBuilding(
            in item,
            in player,
            building.GetPosition(),
            building.GetRotation(),
            units.GetDataConfigHeader(plan.targetType)!,
            units.GetLoadedDataConfig(plan.targetType, ensureLoad: true)!,
            building.Read<UnitTypeComponent>().unitType,
            isUpgrade
        );
        // These components belong to the place, not to the building.
        created.SetAs<UnitTypeDestroyed>(in building);
        created.SetAs<IsBuildingOnce>(in building);
        created.SetAs<PointResourceValue>(in building);
        created.SetAs<IsZoneObject>(in building);
        if (player.Read<PlayerMainBase>().entity == building)
            player.Set(new PlayerMainBase { entity = created });
        building.Destroy();
    }

    /// <summary>Creates a building whose construction starts now. It is inactive until it is finished.</summary>
    /// <param name="itemFound">The building and the duration of its construction.</param>
    /// <param name="sourceType">The previous building at this place.</param>
    public Entity SpawnBuilding(
        in UnitUpgrades.Item itemFound,
        in Entity owner,
        float3 position,
        quaternion rotation,
        DataConfig configHeader,
        DataConfig config,
        UnitType sourceType,
        bool isUpgrade
    )
    {
        var building = world.AddEntity("Building");
        building.SetPosition(position);
        building.SetRotation(rotation);
        configHeader.Apply(in building, overrideIfExist: true);
        UnitUtils.CreateUnit(in building, config, in owner);
        building.Set(
            new BuildingUpgradeInProgress
            {
                time = itemFound.time,
                timer = itemFound.time,
                sourceType = sourceType,
                targetType = itemFound.unitType,
                owner = owner,
                isUpgrade = isUpgrade,
            }
        );
        building.Set(new BuildingWorkBegun(), ComponentLifetime.NotifyAllSystems);
        building.Set(new SpawnUnitEvent { unitType = itemFound.unitType, targetPos = position }, ComponentLifetime.NotifyAllSystems);
        building.Remove<IsActive>();
        GetFeature<PlayerUpgradeBuildingFeature>().onBuildingStartUpgrade?.Execute(in building);
        return building;
    }
}
