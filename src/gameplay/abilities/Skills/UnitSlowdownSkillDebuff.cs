namespace Orrery.Gameplay;

public struct UnitSlowdownSkillDebuff : IStructComponent
{
    public int groupId;

    /// <summary>Seconds.</summary>
    public float duration;
    public float speedSlowdownMultiplier;
}
