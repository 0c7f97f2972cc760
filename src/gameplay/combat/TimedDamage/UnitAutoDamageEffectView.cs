namespace Orrery.Gameplay;

/// <summary>Shown on the victim as long as the harm lasts.</summary>
public struct UnitAutoDamageEffectView : IComponentStatic
{
    public Tessform? effectView;
}
