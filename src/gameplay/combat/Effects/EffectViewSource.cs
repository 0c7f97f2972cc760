namespace Orrery.Gameplay;

/// <summary>The look of an effect entity itself.</summary>
public struct EffectViewSource : IComponentStatic
{
    public Tessform? viewSource;
}
