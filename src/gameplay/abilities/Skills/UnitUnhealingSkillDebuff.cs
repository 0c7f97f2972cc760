namespace Orrery.Gameplay;

public struct UnitUnhealingSkillDebuff : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Share of damage that comes on top.</summary>
    public float damageMultiplier;
}
