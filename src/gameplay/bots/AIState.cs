namespace Orrery.Gameplay;

public struct AIState : IStructComponent
{
    /// <summary>Seconds until the bot thinks again.</summary>
    public float mindTimer;
}
