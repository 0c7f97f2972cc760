using Hollin;

namespace Loam.ECS;

/// <summary>How long the scene object of a view stays when its entity has gone.</summary>
public struct DefaultParameters
{
    /// <summary>The view stays visible for a while, to play its end.</summary>
    public bool useDespawnTime;

    /// <summary>Seconds.</summary>
    public float despawnTime;

    /// <summary>Views with different numbers don't reuse each other's objects, even if they have the same template.</summary>
    public uint cacheCustomViewId;

    /// <summary>An entity that a rollback brings back gets the very same object again.</summary>
    public bool useCache;

    /// <summary>Without it objects are kept as long as the battle can be rolled back.</summary>
    public bool useCacheTimeout;

    /// <summary>Seconds.</summary>
    public float cacheTimeout;
}

/// <summary>Where the views of attached entities hang, and where this one hangs on its parent's view.</summary>
public struct ParentParameters
{
    public record struct Item(Sceneprop prop, int parentId);

    /// <summary>Hang this view on the view of its entity's parent.</summary>
    public bool enabled;

    /// <summary>Which of the parent's places it takes.</summary>
    public int parentId;

    /// <summary>The places that this view offers.</summary>
    public Item[]? roots;
}
