using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>What a unit can do beside fighting, from its first tick on.</summary>
public struct UnitSkills : IComponentStatic
{
    public Item[] skills;

    public struct Item
    {
        public DataConfig? config;
    }
}

/// <summary>The entity below a unit on which all its skills hang. Empty until the first one.</summary>
public struct UnitSkillsRoot : IStructComponent
{
    public Entity entity;
}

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

public struct UnitSkillDescription : IComponentStatic
{
    /// <summary>Name of a vector icon.</summary>
    public string gameplayIcon;
}

/// <summary>The skill harms whoever has it.</summary>
public struct IsDebuffSkill : IStructComponent;

/// <summary>On a unit: its skill of one kind, so that its shots and wounds find it in one read.</summary>
public interface ISkillMarker : IStructComponent
{
    Entity skill { get; set; }
}

/// <summary>On a unit: the effect that shows a skill at work.</summary>
public interface ISkillEffect : IStructComponent
{
    Entity effect { get; set; }
}
