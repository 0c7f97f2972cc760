namespace Orrery.Gameplay;

/// <summary>
/// Counts the living units of all players in each tick. A running total would become wrong whenever a unit is removed silently, replaced or gets another
/// owner, and the loss of a main base could go unnoticed.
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
