namespace Orrery.Gameplay;

public struct UnitStunningSkillDebuff : IStructComponent
{
    /// <summary>Least seconds.</summary>
    public float effectTimeFrom;

    /// <summary>Most seconds.</summary>
    public float effectTimeTo;
}
