namespace Orrery.Gameplay;

public sealed class PlayerAutoDamageTimerResetSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PlayerAutoDamageTimerResetSystem").With<IsPlayer>().With<IsActive>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime) => player.Get<ResourceMiningTimer>().value += deltaTime;
}
