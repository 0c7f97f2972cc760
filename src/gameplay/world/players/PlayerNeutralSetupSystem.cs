using Loam.ECS;

namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those of the state's memory.

public sealed class PlayerNeutralSetupSystem : SystemBase, ILoadableSystem
{
    public void Load(Action onComplete)
    {
        this.GetFeature<PlayersFeature>()!.InitializeNeutralPlayer();
        onComplete();
    }
}
