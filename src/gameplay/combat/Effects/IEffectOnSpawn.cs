namespace Orrery.Gameplay;

/// <summary>An effect that begins where something appears.</summary>
public interface IEffectOnSpawn : IComponentStatic
{
    float Duration { get; }
    float3 Offset { get; }
    Tessform? ViewSource { get; }
}
