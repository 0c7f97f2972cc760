namespace Orrery.Gameplay;

public struct UnitDisorientationSkillDebuff : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Factor on the ranges of fire and sight.</summary>
    public float divider;
}
