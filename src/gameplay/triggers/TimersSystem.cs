namespace Orrery.Gameplay;

/// <summary>Updates timers and the delays after which triggers can run again. This starts before the game does.</summary>
public sealed class TimersSystem : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime)
    {
        ref var memory = ref world.currentState!.allocator;
        var feature = GetFeature<MapTriggersFeature>();
        feature.BeginTick();
        var shared = feature.sharedEntity;
        foreach (ref var player in shared.Get<TimersData>().items.AsSpan(in memory))
        foreach (ref var timer in player.states.GetEnumerator(ref memory))
            timer.value += deltaTime;
        foreach (ref var player in shared.Get<PlayerTriggerStates>().items.AsSpan(in memory))
        foreach (ref var rest in player.timeout.GetEnumerator(ref memory))
            rest.value -= deltaTime;
    }
}
