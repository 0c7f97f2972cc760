namespace Loam.ECS;

/// <summary>Creates views of one kind, and reuses them. A world has one provider of each class that its view sources need.</summary>
public abstract class ViewsProvider
{
    public World world { get; internal set; } = null!;

    public virtual void OnConstruct() { }

    /// <summary>Called when the world ends. Releases all views, also those that still play their end.</summary>
    public virtual void OnDeconstruct() { }

    public abstract IView Spawn(object source, ViewId sourceId, in Entity targetEntity);

    /// <summary>False when the view still plays its end. The provider then releases it later.</summary>
    /// <param name="atOnce">The view must not play its end.</param>
    public abstract bool Destroy(IView instance, bool atOnce);

    /// <summary>Called in each frame after the views have followed their entities.</summary>
    /// <param name="list">By entity id, with gaps.</param>
    /// <param name="hasChanged">Views came or went in this frame.</param>
    public virtual void Update(ReadOnlySpan<IView?> list, float deltaTime, bool hasChanged) { }
}
