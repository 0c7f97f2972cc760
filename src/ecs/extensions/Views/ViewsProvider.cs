namespace Loam.ECS;

/// <summary>Makes and keeps one kind of views. A world has one of each class that its sources need.</summary>
public abstract class ViewsProvider
{
    public World world { get; internal set; } = null!;

    public virtual void OnConstruct() { }

    /// <summary>The world ends: lets go of everything, also of views that were staying a while.</summary>
    public virtual void OnDeconstruct() { }

    public abstract IView Spawn(object source, ViewId sourceId, in Entity targetEntity);

    /// <summary>False when the view stays a while longer and the provider itself lets it go then.</summary>
    /// <param name="atOnce">It stays no longer, whatever it wants.</param>
    public abstract bool Destroy(IView instance, bool atOnce);

    /// <summary>Called in each frame after the views have followed their entities.</summary>
    /// <param name="list">By entity id, with gaps.</param>
    /// <param name="hasChanged">Views came or went in this frame.</param>
    public virtual void Update(ReadOnlySpan<IView?> list, float deltaTime, bool hasChanged) { }
}
