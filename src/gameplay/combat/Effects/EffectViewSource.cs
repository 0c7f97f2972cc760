namespace Orrery.Gameplay;

/// <summary>The view that displays the effect.</summary>
public struct EffectViewSource : IComponentStatic
{
    public Tessform? viewSource;
}
