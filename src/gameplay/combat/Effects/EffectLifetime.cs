namespace Orrery.Gameplay;

public struct EffectLifetime : IStructComponent
{
    public float value;
}
