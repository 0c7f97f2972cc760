namespace Loam.ECS;

/// <summary>What a state keeps for each entity id.</summary>
struct EntityRecord
{
    /// <summary>Of the living entity, or one more than that of the last one that had the id; 0 when there was none.</summary>
    public ushort generation;
    public EntityFlag flags;

    /// <summary>Removed in this step: enumerations skip it, and its id isn't free yet.</summary>
    public bool isDying;

    public int archetype;

    /// <summary>Index in the archetype's list of entities.</summary>
    public int position;
}
