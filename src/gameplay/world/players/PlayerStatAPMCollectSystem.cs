namespace Orrery.Gameplay;

/// <summary>Counts the ticks in which a player acts, to calculate their actions per minute.</summary>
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
