namespace Loam.ECS;

/// <summary>What a world is doing right now. <see cref="LogicTick"/> is set while simulated data may change.</summary>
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

    /// <summary>The end of each tick, still inside of it.</summary>
    LogicTick = 1,

    /// <summary>The end of the late visual pass.</summary>
    VisualTick = 2,

    /// <summary>Between the two halves of the early visual pass.</summary>
    UpdateVisualPreStageEnd = 3,
}

/// <summary>What happens when a frame has more ticks to simulate than <see cref="WorldSettings.frameFixValue"/> allows.</summary>
public enum FrameFixBehaviour
{
    None = 0,
    ExceptionOverTicksPreFrame = 1,

    /// <summary>So many ticks in each frame, the rest in later ones.</summary>
    AsyncOverTicksPerFrame = 2,

    /// <summary>Stops after the tick with which the frame has taken so many milliseconds.</summary>
    AsyncOverMillisecondsPerFrame = 3,
}

/// <summary>Switches a module off for one kind of pass.</summary>
public enum ModuleState : byte
{
    AllActive = 0,
    VisualInactive = 1,
    LogicInactive = 2,
}
