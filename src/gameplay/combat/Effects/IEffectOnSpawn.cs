namespace Orrery.Gameplay;

/// <summary>An effect that is shown where a unit or bullet appears.</summary>
public interface IEffectOnSpawn : IComponentStatic
{
    float Duration { get; }
    float3 Offset { get; }
    Tessform? ViewSource { get; }
}
