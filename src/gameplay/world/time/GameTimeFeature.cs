namespace Orrery.Gameplay;

/// <summary>Advances the match clock, which map triggers can start, stop and check. It doesn't run until players can act.</summary>
public sealed class GameTimeFeature : Feature
{
    protected override void OnConstruct() => AddSystem<GameTimeTickSystem>();
}

public sealed class GameTimeTickSystem : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime)
    {
        if (world.HasSharedData<StartGameTimeout>())
            return;
        ref var clock = ref world.GetSharedData<GameTime>();
        clock.value = clock.type switch
        {
            GameTimeType.MoveForward => math.min(clock.value + deltaTime, clock.time),
            GameTimeType.MoveBackward => math.max(clock.value - deltaTime, 0f),
            _ => clock.value,
        };
    }
}
