namespace Loam.ECS;

/// <summary>Shows an entity. It must only read the simulation, with <c>Read</c> instead of <c>Get</c>, and only while the entity is alive.</summary>
public interface IView
{
    World world { get; }
    ViewInfo info { get; }
    Entity entity { get; }

    /// <summary>Version of the entity at the view's last update.</summary>
    uint entityVersion { get; set; }

    /// <summary>Attaches the view to an entity, or to none.</summary>
    void Setup(World world, in ViewInfo info);

    void DoInitialize();

    /// <summary>The entity no longer has the view, which can stay for a while to play its final animation.</summary>
    void DoDestroy();

    /// <summary>The view is detached from its entity.</summary>
    void DoDeInitialize();

    /// <summary>Called when the entity or one of its parents has changed.</summary>
    /// <param name="immediately">Without a transition, because the view is new or the time has jumped.</param>
    void ApplyState(float deltaTime, bool immediately);

    /// <summary>Called in each frame.</summary>
    void DoUpdate(float deltaTime);

    /// <summary>Restarts the particles and advances them to the current time.</summary>
    /// <param name="time">Age of the view in seconds.</param>
    void SimulateParticles(float time, uint seed);

    void UpdateParticlesSimulation(float deltaTime);
}

/// <summary>Provides the views of entities.</summary>
public interface IViewModule : IModuleBase
{
    /// <summary>The view of the entity, or that of a previous entity with the same id until it is replaced. Null if it isn't shown.</summary>
    IView? GetViewByEntity(in Entity entity);
}
