using Loam.ECS;

namespace Orrery.Gameplay;

public struct UIHighlightData : IStructComponent
{
    public UIHighlightTag value;
    public int unitType;
}

public enum UIHighlightTag
{
    None,
    Player1,
    Player2,
    Player3,
    Player4,
    GameTime,
    Resources,
    MainBaseUpgrade,
    BuildingSwitchMode,
    Unit,
    Building,
}
