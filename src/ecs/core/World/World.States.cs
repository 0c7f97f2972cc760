namespace Loam.ECS;

// The states that a world holds: the one it simulates, the one to which it can always go back, and one for views.
public sealed partial class World
{
    /// <summary>The state that ticks change and component access means; none until <see cref="SetState"/>.</summary>
    public State? currentState { get; private set; }

    /// <summary>The loaded battle before its first tick.</summary>
    public State? resetState { get; private set; }

    /// <summary>The state before the frame's first tick. Only with <see cref="WorldViewsSettings.interpolationState"/>.</summary>
    public State? interpolationState { get; private set; }

    public State GetState() => currentState!;

    public T GetState<T>()
        where T : State => (T)currentState!;

    public State? GetResetState() => resetState;

    public State? GetInterpolationState() => interpolationState;

    public bool HasResetState() => resetState != null;

    /// <summary>Installs a state and starts to own it; the one before is released.</summary>
    public void SetState(State state)
    {
        if (currentState != state)
            currentState?.OnRecycle();
        currentState = state;
        MakeCurrent();
        state.Initialize(this, freeze: false, restore: true);
        state.randomState = state.randomState == 0 ? RandomUtils.Next(seed) : state.randomState;
    }

    /// <summary>Makes another state current without releasing anything. See <see cref="UseState"/>.</summary>
    public void SetStateDirect(State state)
    {
        currentState = state;
        state.Initialize(this, freeze: false, restore: false);
        state.Revalidate();
    }

    /// <summary>Call it once the battle is loaded: keeps the state, as tick 0, for rollbacks that reach further back than the history.</summary>
    public void SaveResetState<TState>()
        where TState : State, new()
    {
        WorldStaticCallbacks.RaiseInitResetState(currentState!);
        resetState?.OnRecycle();
        currentState!.Merge();
        resetState = Copy<TState>();
        resetState.tick = Tick.Zero;
        if (!settings.viewsSettings.interpolationState)
            return;
        interpolationState?.OnRecycle();
        interpolationState = Copy<TState>();
    }

    /// <summary>Goes to a tick, back or forth, by way of the newest stored state before it.</summary>
    public void RewindTo(Tick tick, bool doVisualUpdate)
    {
        if (tick < 1)
            tick = 1;
        timeSinceStart = tickTime * tick;
        if (statesHistoryModule == null)
            throw new InvalidOperationException("A world without a states-history module cannot be rewound.");
        var source = statesHistoryModule.GetStateBeforeTick(tick) ?? resetState!;
        var from = source.tick;
        Restore(source);
        Simulate(from, tick);
        Refresh(doVisualUpdate);
    }

    /// <summary>One frame of no length, also while paused.</summary>
    public void Refresh(bool doVisualUpdate)
    {
        bool wasPaused = isPaused;
        isPaused = false;
        PreUpdate(0f);
        Update(0f);
        if (doVisualUpdate)
            LateUpdate(0f);
        isPaused = wasPaused;
    }

    /// <summary>Ticks that were simulated before are being simulated again, because something arrived late.</summary>
    public bool IsReverting() => syncTest is { isRunning: true } || networkModule is { } network && network.IsReverting();

    /// <summary>Puts a kept state's content in place of the current one.</summary>
    internal void Restore(State source)
    {
        currentState!.CopyFrom(source);
        currentState.Initialize(this, freeze: false, restore: true);
        currentState.Revalidate();
    }

    void SaveInterpolationState()
    {
        if (interpolationState == null || IsReverting())
            return;
        interpolationState.CopyFrom(currentState!);
        interpolationState.Initialize(this, freeze: true, restore: false);
    }

    State Copy<TState>()
        where TState : State, new()
    {
        var copy = new TState();
        copy.CopyFrom(currentState!);
        copy.Initialize(this, freeze: true, restore: false);
        return copy;
    }

    void ReleaseStates()
    {
        resetState?.OnRecycle();
        interpolationState?.OnRecycle();
        currentState?.OnRecycle();
        resetState = interpolationState = currentState = null;
    }

    internal void SwapState(State state) => currentState = state;
}
