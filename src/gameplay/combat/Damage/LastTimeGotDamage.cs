namespace Orrery.Gameplay;

public struct LastTimeGotDamage : IStructComponent
{
    /// <summary>Simulated time in seconds since the battle began.</summary>
    public float time;
}
