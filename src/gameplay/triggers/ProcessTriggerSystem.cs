namespace Orrery.Gameplay;

public sealed class ProcessTriggerSystem : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime)
    {
        if (world.GetState<OrreryState>() is { gameIsStarted: true, playersConnected: true })
            GetFeature<MapTriggersFeature>().ProcessTriggers();
    }
}
