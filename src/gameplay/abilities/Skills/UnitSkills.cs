namespace Orrery.Gameplay;

/// <summary>The special skills that a unit has from the start.</summary>
public struct UnitSkills : IComponentStatic
{
    public Item[] skills;

    public struct Item
    {
        public DataConfig? config;
    }
}

/// <summary>The parent entity of all the unit's skills, which is a child of the unit. Empty until the unit gets its first skill.</summary>
public struct UnitSkillsRoot : IStructComponent
{
    public Entity entity;
}
