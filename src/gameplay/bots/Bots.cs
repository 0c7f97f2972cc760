using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Event of one tick: a bot shall play this player.</summary>
public struct AICreate : IStructComponent
{
    public AIComplexity complexity;
    public bool disableAutoDefeat;
}

/// <summary>A bot plays this player.</summary>
public struct AI : IStructComponent;

/// <summary>The bot rests.</summary>
public struct AIStop : IStructComponent;

public struct AggressiveAI : IStructComponent;

public enum AIComplexity
{
    Default,
    Easy,
    Normal,
    Hard,
    Expert,
}
