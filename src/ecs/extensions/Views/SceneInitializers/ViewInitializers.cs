namespace Loam.ECS;

/// <summary>Makes the object's own view the view of its entity.</summary>
public sealed class ScenescriptViewInitializer : SceneViewInitializerBase
{
    public DestroyViewBehaviour destroyViewBehaviour;

    /// <summary>The view on the same object unless set.</summary>
    public ScenescriptView? view;

    protected override void OnInitialize(World world, in Entity entity)
    {
        view ??= prop.Get<ScenescriptView>();
        if (view != null)
            world.AssignView(world.RegisterViewSource(view), entity, destroyViewBehaviour);
    }
}

/// <summary>Shows the entity by a mesh view; the object itself disappears.</summary>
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

/// <summary>Shows the entity by a particle; the object itself disappears.</summary>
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
