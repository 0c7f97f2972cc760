namespace Orrery.Gameplay;

public struct UnitStunningSkillDebuff : IStructComponent
{
    /// <summary>Minimum duration in seconds.</summary>
    public float effectTimeFrom;

    /// <summary>Maximum duration in seconds.</summary>
    public float effectTimeTo;
}
