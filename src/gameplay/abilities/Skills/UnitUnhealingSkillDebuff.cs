namespace Orrery.Gameplay;

public struct UnitUnhealingSkillDebuff : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Additional share of damage.</summary>
    public float damageMultiplier;
}
