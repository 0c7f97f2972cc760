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
