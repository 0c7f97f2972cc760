namespace Orrery.Gameplay;

public struct AIState : IStructComponent
{
    /// <summary>Seconds until the bot thinks again.</summary>
    public float mindTimer;

    /// <summary>Seconds from the last thought to that one.</summary>
    public float mindInterval;
}
