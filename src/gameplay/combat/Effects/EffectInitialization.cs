namespace Orrery.Gameplay;

/// <summary>Event of one tick: an effect begins.</summary>
public struct EffectInitialization : IStructComponent
{
    public float3 position;
    public float lifetime;
    public ViewId viewSourceId;
}
