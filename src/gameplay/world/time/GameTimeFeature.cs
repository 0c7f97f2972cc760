namespace Orrery.Gameplay;

/// <summary>Advances the match clock, which map triggers can start, stop and check. It runs from the moment when players can act until somebody has won.</summary>
public sealed class GameTimeFeature : Feature
{
    protected override void OnConstruct() => AddSystem<GameTimeTickSystem>();
}

public sealed class GameTimeTickSystem : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime)
    {
        if (world.HasSharedData<StartGameTimeout>() || EndMatchFeature.TryGetWinner(out _))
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
