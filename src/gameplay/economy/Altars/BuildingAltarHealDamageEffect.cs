namespace Orrery.Gameplay;

/// <summary>Shown at the altar each time it heals or damages units.</summary>
public struct BuildingAltarHealDamageEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    public float lifetime;
    public Tessform? effectView;
}
