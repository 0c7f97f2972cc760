using Hollin;

namespace Loam.ECS;

public static class WorldViewsExtensions
{
    /// <summary>Registers a template whose objects have a <see cref="ScenescriptView"/>. Registering it again returns the same id.</summary>
    /// <inheritdoc cref="ViewsModule.RegisterViewSource{TProvider}"/>
    public static ViewId RegisterViewSource(this World world, Tessform tessform, ViewId customId = default) =>
        world.GetViews().RegisterViewSource<HollinScenepropProvider>(tessform, customId);

    /// <summary>Loads and registers a template. Returns <see cref="ViewId.Zero"/> for an empty reference.</summary>
    /// <param name="owner">The template stays loaded until this owner releases it.</param>
    public static async Task<ViewId> LoadViewSource(this World world, AssetRef<Tessform> tessform, object owner) =>
        tessform.isEmpty ? ViewId.Zero : world.RegisterViewSource(await tessform.LoadAsync(owner));

    /// <summary>Registers an object of the scene, for <see cref="ViewsModule.AssignView"/>.</summary>
    /// <inheritdoc cref="ViewsModule.RegisterViewSource{TProvider}"/>
    public static ViewId RegisterViewSource(this World world, ScenescriptView view, ViewId customId = default) =>
        world.GetViews().RegisterViewSource<HollinScenepropProvider>(view, customId);

    /// <inheritdoc cref="ViewsModule.RegisterViewSource{TProvider}"/>
    public static ViewId RegisterViewSource<TProvider>(this World world, object source, ViewId customId = default)
        where TProvider : ViewsProvider, new() => world.GetViews().RegisterViewSource<TProvider>(source, customId);

    /// <inheritdoc cref="ViewsModule.InstantiateView"/>
    public static void InstantiateView(this World world, ViewId id, in Entity entity) => world.GetViews().InstantiateView(id, entity);

    /// <inheritdoc cref="ViewsModule.AssignView"/>
    public static void AssignView(this World world, ViewId id, in Entity entity, DestroyViewBehaviour behaviour) =>
        world.GetViews().AssignView(id, entity, behaviour);

    /// <inheritdoc cref="ViewsModule.DestroyAllViews"/>
    public static void DestroyAllViews(this World world, in Entity entity) => world.GetViews().DestroyAllViews(entity);

    internal static ViewsModule GetViews(this World world) => (ViewsModule)world.entityViews!;
}

public static class EntityViewsExtensions
{
    /// <inheritdoc cref="ViewsModule.InstantiateView"/>
    public static void InstantiateView(this in Entity entity, ViewId id) => Worlds.current.InstantiateView(id, entity);

    /// <inheritdoc cref="ViewsModule.AssignView"/>
    public static void AssignView(this in Entity entity, ViewId id, DestroyViewBehaviour behaviour) => Worlds.current.AssignView(id, entity, behaviour);

    /// <inheritdoc cref="ViewsModule.ReplaceView"/>
    public static void ReplaceView(this in Entity entity, ViewId id) => Worlds.current.GetViews().ReplaceView(id, entity);

    /// <inheritdoc cref="ViewsModule.DestroyAllViews"/>
    public static void DestroyAllViews(this in Entity entity) => Worlds.current.DestroyAllViews(entity);
}
