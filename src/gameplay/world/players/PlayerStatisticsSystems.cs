using Loam.ECS;

namespace Orrery.Gameplay.Features.Gameplay.Core.Players.Systems;

public sealed class PlayerStatsOnSpawnSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PlayerStatsOnSpawnSystem").With<IsNewUnitCreated>().With<UnitTypeComponent>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime) => Count(in unit, 1);

    internal static void Count(in Entity unit, int change)
    {
        var owner = UnitUtils.GetOwner(in unit);
        if (owner.IsEmpty() || !owner.Has<PlayerStats>())
            return;
        ref int count = ref owner.Get<PlayerStats>().unitsCount.GetValue(ref Worlds.current.currentState!.allocator, unit.Read<UnitTypeComponent>().unitType);
        count = math.max(0, count + change);
    }
}

public sealed class PlayerStatsOnDestroySystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PlayerStatsOnDestroySystem").With<Destroy>().With<UnitTypeComponent>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime) => PlayerStatsOnSpawnSystem.Count(in unit, -1);
}

/// <summary>Counts the ticks in which a player acts, and how many of them a minute has.</summary>
public sealed class PlayerStatAPMCollectSystem : SystemBase, ISystemFilter
{
    const float minute = 60f;

    public Filter CreateFilter() => Filter.Create("Filter-PlayerStatAPMCollectSystem").With<IsPlayer>().With<PlayerStats>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        ref var stats = ref player.Get<PlayerStats>();
        if (player.Has<HasAnyInput>())
        {
            stats.actionsCount++;
            stats.apmCount++;
        }
        stats.apmTimer += deltaTime;
        if (stats.apmTimer < minute)
            return;
        stats.apm = stats.apmCount;
        stats.apmCount = 0;
        stats.apmTimer = 0f;
    }
}
