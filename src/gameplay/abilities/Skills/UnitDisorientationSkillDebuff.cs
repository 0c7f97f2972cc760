namespace Orrery.Gameplay;

public struct UnitDisorientationSkillDebuff : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Factor on the attack and sight range.</summary>
    public float divider;
}
