namespace Orrery.Gameplay;

public sealed class PlayerNeutralSetupSystem : SystemBase, ILoadableSystem
{
    public void Load(Action onComplete)
    {
        this.GetFeature<PlayersFeature>()!.InitializeNeutralPlayer();
        onComplete();
    }
}
