using System.ComponentModel;

namespace Orrery.Gameplay;

public struct UIHighlightData : IStructComponent
{
    public UIHighlightTag value;
    public int unitType;
}

public enum UIHighlightTag
{
    None,

    [Browsable(false)]
    Player1,

    [Browsable(false)]
    Player2,

    [Browsable(false)]
    Player3,

    [Browsable(false)]
    Player4,
    GameTime,
    Resources,

    [Browsable(false)]
    MainBaseUpgrade,
    BuildingSwitchMode,
    Unit,
    Building,
}
