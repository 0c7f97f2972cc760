namespace Orrery.Gameplay;

public sealed class ElixirActivateOnBuildingSpawnSystem : SystemBase, IAdvanceTick
{
    Filter buildings;

    public override void OnConstruct() =>
        buildings = Filter
            .Create("Filter-ElixirActivateOnBuildingSpawnSystem")
            .With<IsBuilding>()
            .With<SpawnUnitEvent>()
            .With<BuildingUpgradeInProgress>()
            .Push();

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var building in buildings)
            // The same event tells a factory that it has made somebody.
            if (!building.Read<SpawnUnitEvent>().checkUnitSlot)
                ElixirConditions.Activate<ElixirActivateOnBuildingSpawn>(in building, UnitUtils.GetOwner(in building));
    }
}
