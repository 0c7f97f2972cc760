namespace Orrery.Gameplay;

/// <summary>On a skill: the unit that has it.</summary>
public struct UnitSkill : IStructComponent
{
    public Entity unit;
}

public struct UnitSkillCooldown : IStructComponent
{
    public float duration;

    /// <summary>Seconds left. Can be negative.</summary>
    public float timer;
}

/// <summary>Event that lasts for one tick, on a new skill.</summary>
public struct UnitSkillCreateEvent : IStructComponent;
