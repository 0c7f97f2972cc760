namespace Orrery.Gameplay;

/// <summary>Shown at the altar with each beat.</summary>
public struct BuildingAltarHealDamageEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    public float lifetime;
    public Tessform? effectView;
}
