namespace Loam.ECS;

/// <summary>What a state keeps for each entity id.</summary>
struct EntityRecord
{
    /// <summary>Of the living entity, or one more than that of the last one that had the id; 0 when there was none.</summary>
    public ushort generation;
    public EntityFlag flags;

    /// <summary>Nobody has the id: the entity was removed, and no other one has been made since.</summary>
    public bool isGone;

    public int archetype;

    /// <summary>Index in the archetype's list of entities.</summary>
    public int position;
}
