namespace Orrery.Gameplay;

/// <summary>On a skill: who has it.</summary>
public struct UnitSkill : IStructComponent
{
    public Entity unit;
}

public struct UnitSkillCooldown : IStructComponent
{
    public float duration;

    /// <summary>Seconds left; it goes on below 0.</summary>
    public float timer;
}

/// <summary>Event of one tick, on a new skill.</summary>
public struct UnitSkillCreateEvent : IStructComponent;
