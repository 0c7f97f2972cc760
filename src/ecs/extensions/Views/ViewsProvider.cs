namespace Loam.ECS;

/// <summary>Creates views of one kind, and reuses them. A world has one provider of each class that its view sources need.</summary>
public abstract class ViewsProvider
{
    public World world { get; internal set; } = null!;

    public virtual void OnConstruct() { }

    /// <summary>Called when the world ends. Releases all views, including those that still play their final animation.</summary>
    public virtual void OnDeconstruct() { }

    public abstract IView Spawn(object source, ViewId sourceId, in Entity targetEntity);

    /// <summary>Returns false if the view still plays its final animation. The provider then releases it later.</summary>
    /// <param name="atOnce">Skips the final animation.</param>
    public abstract bool Destroy(IView instance, bool atOnce);

    /// <summary>Called in each frame after the views were updated.</summary>
    /// <param name="list">By entity id, with gaps.</param>
    /// <param name="hasChanged">Views were added or removed in this frame.</param>
    public virtual void Update(ReadOnlySpan<IView?> list, float deltaTime, bool hasChanged) { }
}
