namespace Orrery.Gameplay;

public struct LastTimeGotDamage : IStructComponent
{
    /// <summary>Simulated seconds since the battle began.</summary>
    public float time;
}
