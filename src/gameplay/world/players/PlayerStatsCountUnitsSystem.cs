namespace Orrery.Gameplay;

/// <summary>
/// Counts the living units of all players anew. Sums that follow births and deaths would go wrong with each unit that is
/// removed silently, replaced or handed over, and a hall that went so would never count as lost.
/// </summary>
public sealed class PlayerStatsCountUnitsSystem : SystemBase, IAdvanceTick
{
    Filter players,
        units;

    public override void OnConstruct()
    {
        players = Filter.Create("Filter-PlayerStatsCountUnitsSystem-Players").With<PlayerStats>().Push();
        units = Filter.Create("Filter-PlayerStatsCountUnitsSystem").With<IsUnit>().With<UnitTypeComponent>().Without<Destroy>().Without<IsShadowCopy>().Push();
    }

    public void AdvanceTick(in float deltaTime)
    {
        ref var memory = ref world.currentState!.allocator;
        foreach (var player in players)
        foreach (ref var entry in player.Get<PlayerStats>().unitsCount.GetEnumerator(ref memory))
            entry.value = 0;
        foreach (var unit in units)
        {
            var owner = UnitUtils.GetOwner(in unit);
            if (owner.Has<PlayerStats>())
                owner.Get<PlayerStats>().unitsCount.GetValue(ref memory, unit.Read<UnitTypeComponent>().unitType)++;
        }
    }
}
