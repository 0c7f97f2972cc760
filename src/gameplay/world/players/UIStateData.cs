using System.ComponentModel;

namespace Orrery.Gameplay;

/// <summary>The parts of the battle screen that are shown, and the control to which it is locked.</summary>
public struct UIStateData : IStructComponent
{
    public bool isCreated;
    public bool checkUIState;
    public UIState value;
    public UITag lockTag;
    public int lockTagUnitType;
}

[Flags]
public enum UIState
{
    All = -1,
    None = 0,

    [Browsable(false)]
    Player1 = 1,

    [Browsable(false)]
    Player2 = 2,

    [Browsable(false)]
    Player3 = 4,

    [Browsable(false)]
    Player4 = 8,
    GameTime = 16,
    Resources = 32,

    [Browsable(false)]
    MainBaseUpgrade = 64,
    Buildings = 128,
    ExitButton = 256,
    DayNight = 512,
    SuddenDeathBegin = 1024,
}

public enum UITag
{
    None,

    // Main bases have no menu, so maps can't refer to it.
    [Browsable(false)]
    MainBaseUpgrade,
    BuildingSwitchMode,
    Building,
    Unit,
}
