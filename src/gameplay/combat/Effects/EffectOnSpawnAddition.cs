namespace Orrery.Gameplay;

/// <summary>A second one beside <see cref="EffectOnSpawn"/>.</summary>
public struct EffectOnSpawnAddition : IEffectOnSpawn
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>From the place of appearance, turned with it.</summary>
    public float3 offset;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly float3 Offset => offset;
    public readonly Tessform? ViewSource => viewSource;
}
