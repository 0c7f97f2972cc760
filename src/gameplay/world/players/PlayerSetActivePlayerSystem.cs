using Loam.ECS;

namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those of the state's memory.

public sealed class PlayerSetActivePlayerSystem : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime) =>
        world.SetSharedData(new ActivePlayer { player = this.GetFeature<PlayersFeature>()!.GetActivePlayerEntity() });
}
