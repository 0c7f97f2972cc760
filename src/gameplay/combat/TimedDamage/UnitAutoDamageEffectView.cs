namespace Orrery.Gameplay;

/// <summary>Shown on the damaged unit as long as the effect lasts.</summary>
public struct UnitAutoDamageEffectView : IComponentStatic
{
    public Tessform? effectView;
}
