namespace Orrery.Gameplay;

/// <summary>Shown at the altar when it revives a unit.</summary>
public struct AltarNecroEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;
}
