namespace Orrery.Gameplay;

public struct AutoHitTimer : IStructComponent
{
    /// <summary>Seconds until the zone hits again.</summary>
    public float value;
}
