using Hollin;

namespace Loam.ECS;

/// <summary>How long a view's scene object is kept after its entity was removed.</summary>
public struct DefaultParameters
{
    /// <summary>The view stays visible for a while, to play its final animation.</summary>
    public bool useDespawnTime;

    /// <summary>In seconds.</summary>
    public float despawnTime;

    /// <summary>Views with different numbers don't reuse each other's objects, even if they have the same template.</summary>
    public uint cacheCustomViewId;

    /// <summary>An entity that a rollback restores gets the same object again.</summary>
    public bool useCache;

    /// <summary>By default, objects are kept as long as the battle can be rolled back.</summary>
    public bool useCacheTimeout;

    /// <summary>In seconds.</summary>
    public float cacheTimeout;
}

/// <summary>The positions for views of attached entities, and the position of this view on that of its parent.</summary>
public struct ParentParameters
{
    public record struct Item(Sceneprop prop, int parentId);

    /// <summary>Attaches this view to that of the entity's parent.</summary>
    public bool enabled;

    /// <summary>The position on the parent's view.</summary>
    public int parentId;

    /// <summary>The positions that this view provides.</summary>
    public Item[]? roots;
}
