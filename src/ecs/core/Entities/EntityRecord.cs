namespace Loam.ECS;

/// <summary>The data of a state for each entity id.</summary>
struct EntityRecord
{
    /// <summary>The generation of the living entity. Without one, that of the last entity plus one, or 0 if there was none.</summary>
    public ushort generation;
    public EntityFlag flags;

    /// <summary>The entity was removed, and no new one has its id.</summary>
    public bool isRemoved;

    public int archetype;

    /// <summary>Index in the archetype's list of entities.</summary>
    public int position;
}
