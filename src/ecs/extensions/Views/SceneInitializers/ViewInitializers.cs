namespace Loam.ECS;

/// <summary>Uses the object's own view for its entity.</summary>
public sealed class ScenescriptViewInitializer : SceneViewInitializerBase
{
    public DestroyViewBehaviour destroyViewBehaviour;

    /// <summary>By default, the view on the same object.</summary>
    public ScenescriptView? view;

    protected override void OnInitialize(World world, in Entity entity)
    {
        view ??= prop.Get<ScenescriptView>();
        if (view != null)
            world.AssignView(world.RegisterViewSource(view), entity, destroyViewBehaviour);
    }
}

/// <summary>Shows the entity with a mesh view. The object itself is removed.</summary>
public sealed class DrawMeshViewInitializer : SceneViewInitializerBase
{
    public NoViewSource? view;

    protected override void OnInitialize(World world, in Entity entity)
    {
        if (view == null)
            return;
        world.InstantiateView(world.RegisterViewSource<HollinDrawMeshProvider>(view), entity);
        prop.SetActive(false);
    }
}

/// <summary>Shows the entity with a particle. The object itself is removed.</summary>
public sealed class ParticleViewInitializer : SceneViewInitializerBase
{
    public NoViewSource? view;

    protected override void OnInitialize(World world, in Entity entity)
    {
        if (view == null)
            return;
        world.InstantiateView(world.RegisterViewSource<HollinParticlesProvider>(view), entity);
        prop.SetActive(false);
    }
}
