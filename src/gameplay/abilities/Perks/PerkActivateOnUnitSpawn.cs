namespace Orrery.Gameplay;

public struct PerkActivateOnUnitSpawn : IComponentStatic;

public sealed class PerkActivateOnUnitSpawnSystem : PerkOwnSystem<PerkActivateOnUnitSpawn>
{
    Filter units;

    public override void OnConstruct() => units = Filter.Create("Filter-Perks-PerkActivateOnUnitSpawnSystem").With<SpawnUnitEvent>().Push();

    public override void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in units)
            Activate(in unit);
    }
}
