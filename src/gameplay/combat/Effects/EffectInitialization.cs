namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: an effect starts.</summary>
public struct EffectInitialization : IStructComponent
{
    public float3 position;
    public float lifetime;
    public ViewId viewSourceId;
}
