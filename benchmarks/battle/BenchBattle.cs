using Hollin;
using Loam.ECS;
using Orrery.Gameplay;
using Orrery.Testing;

namespace Orrery.Benchmarks;

/// <summary>A battle without a window on an open field.</summary>
sealed class BenchBattle : IDisposable
{
    const float tick = 0.033f;

    readonly Engine engine = new();
    readonly SingleStep step = new();

    public BenchBattle(MapData.MapSizeX width = MapData.MapSizeX.Cells60, int height = 30)
    {
        BattleAssets.Register(engine.assets);
        BattleScenes.Register(engine.scenes);
        engine.assets.Provide(
            "maps/duel",
            () =>
                new MapData
                {
                    id = 1,
                    sizeX = width,
                    sizeY = height,
                }
        );
        Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] });
        while (Battle.current?.state != Battle.State.Loaded)
        {
            engine.RunFrame(tick);
            Thread.Sleep(1);
        }
        engine.RunFrame(tick);
        world = Worlds.current;
        commander = ArmyCommander.JoinBattle();
        world.GetFeature<MapsFeature>()!.systemGroup!.AddSystem(step);
        Simulate(10);
    }

    public World world { get; }

    public ArmyCommander commander { get; }

    public Filter units => commander.units;

    public void Simulate(int ticks)
    {
        var from = world.GetCurrentTick();
        world.SetFromToTicks(from, from + ticks);
        world.UpdateLogic(0f);
    }

    /// <summary>Does something within the next tick.</summary>
    public void InTick(Action action)
    {
        step.action = action;
        Simulate(1);
    }

    public void Dispose() => engine.Dispose();

    sealed class SingleStep : SystemBase, IAdvanceTick
    {
        public Action? action;

        public void AdvanceTick(in float deltaTime)
        {
            action?.Invoke();
            action = null;
        }
    }
}
