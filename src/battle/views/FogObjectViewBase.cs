namespace Orrery.Views;

/// <summary>A view that the fog of war can hide. Says whether the active player's team sees the entity; what to hide is up to the view.</summary>
public abstract class FogObjectViewBase : ScenescriptView
{
    /// <summary>The fog never hides it.</summary>
    public bool isVisibleUnderTheFog;

    bool isSeen;

    /// <summary>All renderers on the view's object and below.</summary>
    public Renderer[] renderers { get; private set; } = [];

    public bool isVisibleThroughFog
    {
        get => isVisibleUnderTheFog || isSeen;
        protected set => isSeen = value;
    }

    public override void ApplyState(float deltaTime, bool immediately)
    {
        if (isVisibleUnderTheFog)
            return;
        var judged = entity;
        if (!judged.Has<FogVisibility>())
        {
            // An entity that is attached to another one is seen together with it.
            if (entity.TryReadParent(out var parent) && parent.IsAlive() && parent.Has<FogVisibility>())
            {
                judged = parent;
            }
            else
            {
                // A new entity that the fog can hide stays hidden until the fog has judged it, in the next tick.
                isSeen &= !entity.Has<IsFogOfWarObject>();
                return;
            }
        }
        isSeen = FogOfWarUtils.IsVisibleThroughFog(in judged, PlayerUtils.activePlayerTeamId);
    }

    /// <param name="skipRoot">Leaves the renderers on the view's own object as they are.</param>
    public virtual void SetRenderersActive(bool active, bool skipRoot)
    {
        foreach (var renderer in renderers)
        {
            if (!renderer.IsAlive() || (skipRoot && renderer.prop == prop))
                continue;
            renderer.enabled = active;
            if (!active && renderer is TrailRenderer trail)
                trail.Clear();
        }
    }

    protected override void DoValidate()
    {
        base.DoValidate();
        var found = new List<Renderer>();
        prop.CollectInChildren(found);
        renderers = [.. found];
    }

    protected override void OnInitialize() => isSeen = true;
}
