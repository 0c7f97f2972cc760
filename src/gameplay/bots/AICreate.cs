namespace Orrery.Gameplay;

/// <summary>Event of one tick: a bot shall play this player.</summary>
public struct AICreate : IStructComponent
{
    public AIComplexity complexity;
    public bool disableAutoDefeat;

    /// <summary>In percent: so much longer than others of its strength it takes for each thought, and than its income would allow from one call to the next.</summary>
    public int hesitation;
}

public enum AIComplexity
{
    Default,
    Easy,
    Normal,
    Hard,
    Expert,
}
