using System.Diagnostics;
using Hollin;

namespace Loam.ECS;

public sealed partial class World
{
    readonly Stopwatch tickTimeWatcher = new();
    readonly Stopwatch simulationTimeWatcher = new();

    float tickTime;
    double timeSinceStart;
    float speed = 1f;
    Tick simulationFromTick;
    Tick simulationToTick;

    public WorldStep currentStep { get; private set; }
    public bool isPaused { get; private set; }

    /// <summary>Ticks of the last frame.</summary>
    public int cpf { get; private set; }

    /// <summary>With the number of ticks that ran, when <see cref="FrameFixBehaviour.AsyncOverMillisecondsPerFrame"/> stops a frame.</summary>
    public Action<int>? onSimulationLimitReached { get; set; }

    /// <summary>With the mean seconds of a tick, after each frame that simulated any.</summary>
    public Action<double>? onFrameSimulated { get; set; }

    /// <summary>Set it in tests to find out whether everything follows a rollback.</summary>
    public SyncTest? syncTest { get; set; }

    public Tick GetCurrentTick() => currentState!.tick;

    public Tick GetStateTick() => currentState!.tick;

    /// <summary>Seconds.</summary>
    public float GetTickTime() => tickTime;

    public void SetTickTime(float seconds) => tickTime = seconds;

    /// <summary>Simulated seconds up to the current tick.</summary>
    public float GetTime() => GetTimeFromTick(currentState!.tick);

    public float GetTimeFromTick(Tick tick) => (float)tick.v * tickTime;

    /// <summary>Seconds that the world should have simulated by now.</summary>
    public double GetTimeSinceStart() => timeSinceStart;

    public void SetTimeSinceStart(double seconds) => timeSinceStart = seconds;

    public void SetSpeed(float factor) => speed = factor;

    public WorldStep GetCurrentStep() => currentStep;

    public bool HasStep(WorldStep step) => (currentStep & step) != 0;

    public void Pause() => isPaused = true;

    public void Play() => isPaused = false;

    /// <summary>The ticks that the next frame simulates, the last one not included. The network module sets them.</summary>
    public void SetFromToTicks(Tick from, Tick to)
    {
        simulationFromTick = from;
        simulationToTick = to;
    }

    /// <summary>Advances the clock and simulates the ticks that were set.</summary>
    public void Update(float deltaTime)
    {
        if (deltaTime < 0f || isPaused)
            return;
        float passed = speed * deltaTime;
        timeSinceStart = Math.Max(0.0, timeSinceStart + passed);
        UpdateLogic(passed);
    }

    /// <summary>Simulates the ticks that were set, whatever the clock says.</summary>
    public void UpdateLogic(float deltaTime)
    {
        if (deltaTime < 0f || !isActive)
            return;
        MakeCurrent();
        TryInitializeDefaults();
        Simulate(simulationFromTick, simulationToTick);
    }

    /// <summary>Runs the ticks from the first up to, but not including, the second. Returns where it had to stop.</summary>
    public Tick Simulate(Tick from, Tick to)
    {
        if (
            settings.frameFixType == FrameFixBehaviour.ExceptionOverTicksPreFrame
            && settings.frameFixValue >= 1
            && simulationToTick > simulationFromTick + settings.frameFixValue
        )
            throw new InvalidOperationException($"Simulation failed because of ticks count is out of range: [{simulationFromTick}..{simulationToTick})");
        if (from > to)
            return to;
        simulationTimeWatcher.Restart();
        if (from < 0)
            from = 0;
        if (settings.frameFixType == FrameFixBehaviour.AsyncOverTicksPerFrame && to - from > settings.frameFixValue)
            to = from + settings.frameFixValue;
        cpf = to - from;
        if (cpf >= 1)
            SaveInterpolationState();
        to = RunTicks(from, to);
        simulationTimeWatcher.Stop();
        if (to > from)
            onFrameSimulated?.Invoke(simulationTimeWatcher.Elapsed.TotalSeconds / (to - from).v);
        return to;
    }

    Tick RunTicks(Tick from, Tick to)
    {
        var state = currentState!;
        long milliseconds = 0;
        state.tick = from;
        while (state.tick < to)
        {
            syncTest?.BeginTick(state);
            tickTimeWatcher.Restart();
            RunTick(state.tick, tickTime);
            milliseconds += tickTimeWatcher.ElapsedMilliseconds;
            if (EndIfAsked())
                return to;
            state.tick += 1;
            syncTest?.EndTick(this);
            if (settings.frameFixType != FrameFixBehaviour.AsyncOverMillisecondsPerFrame || milliseconds <= settings.frameFixValue)
                continue;
            onSimulationLimitReached?.Invoke(state.tick - from);
            return state.tick + 1;
        }
        return to;
    }

    internal void RunAgain(Tick to)
    {
        for (var state = currentState!; state.tick < to; state.tick += 1)
            RunTick(state.tick, tickTime);
    }

    void RunTick(Tick tick, float deltaTime)
    {
        var state = currentState!;
        currentStep |= WorldStep.PluginsLogicTick;
        Guard(static (world, tick, _) => world.statesHistoryModule?.PlayEventsForTickPre(tick), tick, deltaTime);
        Guard(static (world, _, deltaTime) => WorldStaticCallbacks.RaiseLifetimeStep(world, ComponentLifetime.NotifyAllSystems, deltaTime), tick, deltaTime);
        Guard(static (world, _, _) => world.currentState!.BeginTickNotifications(), tick, deltaTime);
        state.randomState = RandomUtils.Next(RandomUtils.Next(state.randomState));
        currentStep &= ~WorldStep.PluginsLogicTick;

        RunPass<PrePass, IAdvanceTickPre>(WorldStep.LogicTick, deltaTime);
        RunPass<MainPass, IAdvanceTick>(WorldStep.LogicTick, deltaTime);
        RunPass<PostPass, IAdvanceTickPost>(WorldStep.LogicTick, deltaTime);

        currentStep |= WorldStep.PluginsLogicTick;
        Guard(static (world, _, _) => world.UseEntityFlags(), tick, deltaTime);
        Guard(
            static (world, _, deltaTime) => WorldStaticCallbacks.RaiseLifetimeStep(world, ComponentLifetime.NotifyAllSystemsBelow, deltaTime),
            tick,
            deltaTime
        );
        Guard(static (world, _, deltaTime) => world.currentState!.EndTickNotifications(deltaTime), tick, deltaTime);
        Guard(static (world, _, _) => WorldStaticCallbacks.RaiseWorldStep(world, WorldCallbackStep.LogicTick), tick, deltaTime);
        Guard(static (world, tick, _) => world.statesHistoryModule?.PlayEventsForTickPost(tick), tick, deltaTime);
        EndSystem(state);
        state.storage.DropEmptyArchetypes();
        currentStep &= ~WorldStep.PluginsLogicTick;
    }

    // A fault in one stage must not keep the tick from ending, or the next frame would run the same tick again.
    void Guard(Action<World, Tick, float> stage, Tick tick, float deltaTime)
    {
        try
        {
            stage(this, tick, deltaTime);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
