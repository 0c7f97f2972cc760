namespace Orrery.Gameplay;

public struct AIState : IStructComponent
{
    /// <summary>Seconds until the bot's next decision.</summary>
    public float mindTimer;

    /// <summary>Seconds between the previous decision and the next one.</summary>
    public float mindInterval;
}
