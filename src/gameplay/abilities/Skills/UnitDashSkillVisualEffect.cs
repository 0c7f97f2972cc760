namespace Orrery.Gameplay;

/// <summary>Shown on the unit when a dash starts.</summary>
public struct UnitDashSkillVisualEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;
}
