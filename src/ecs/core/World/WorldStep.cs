namespace Loam.ECS;

/// <summary>The current step of a world. <see cref="LogicTick"/> is set while simulated data may change.</summary>
[Flags]
public enum WorldStep : byte
{
    None = 0,
    Modules = 1,
    Systems = 2,
    Plugins = 4,
    LogicTick = 8,
    VisualTick = 16,
    Simulate = 32,
    ModulesVisualTick = Modules | VisualTick,
    SystemsVisualTick = Systems | VisualTick,
    ModulesLogicTick = Modules | LogicTick,
    PluginsLogicTick = Plugins | LogicTick,
    SystemsLogicTick = Systems | LogicTick,
    PluginsLogicSimulate = Plugins | LogicTick | Simulate,
}

public enum WorldCallbackStep
{
    None = 0,

    /// <summary>The end of each tick, which still belongs to it.</summary>
    LogicTick = 1,

    /// <summary>The end of the late visual pass.</summary>
    VisualTick = 2,

    /// <summary>Between the two halves of the early visual pass.</summary>
    UpdateVisualPreStageEnd = 3,
}

/// <summary>What happens if a frame has more ticks to simulate than <see cref="WorldSettings.frameFixValue"/> allows.</summary>
public enum FrameFixBehaviour
{
    None = 0,
    ExceptionOverTicksPreFrame = 1,

    /// <summary>Simulates this many ticks per frame, and the rest in later frames.</summary>
    AsyncOverTicksPerFrame = 2,

    /// <summary>Stops after the tick with which the frame has exceeded this many milliseconds.</summary>
    AsyncOverMillisecondsPerFrame = 3,
}

/// <summary>Disables a module for one type of pass.</summary>
public enum ModuleState : byte
{
    AllActive = 0,
    VisualInactive = 1,
    LogicInactive = 2,
}
