namespace Orrery.Gameplay;

/// <summary>Event of one tick: a bot shall play this player.</summary>
public struct AICreate : IStructComponent
{
    public AIComplexity complexity;
    public bool disableAutoDefeat;
}

public enum AIComplexity
{
    Default,
    Easy,
    Normal,
    Hard,
    Expert,
}
