namespace Orrery.Gameplay;

/// <summary>Shown when the unit or the bullet appears.</summary>
public struct EffectOnSpawn : IEffectOnSpawn
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Offset from where the unit or bullet appears, rotated with it.</summary>
    public float3 offset;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly float3 Offset => offset;
    public readonly Tessform? ViewSource => viewSource;
}
