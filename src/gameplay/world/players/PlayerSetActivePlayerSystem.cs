namespace Orrery.Gameplay;

public sealed class PlayerSetActivePlayerSystem : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime) =>
        world.SetSharedData(new ActivePlayer { player = this.GetFeature<PlayersFeature>()!.GetActivePlayerEntity() });
}
