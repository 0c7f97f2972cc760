namespace Loam.ECS;

/// <summary>
/// Something that shows an entity. It only reads the simulation: <c>Read</c>, never <c>Get</c>, and only while the entity
/// is alive.
/// </summary>
public interface IView
{
    World world { get; }
    ViewInfo info { get; }
    Entity entity { get; }

    /// <summary>Version of the entity when the view last followed it.</summary>
    uint entityVersion { get; set; }

    /// <summary>Binds the view to an entity, or to none.</summary>
    void Setup(World world, in ViewInfo info);

    void DoInitialize();

    /// <summary>The entity no longer wants the view, which may stay for a while to play its end.</summary>
    void DoDestroy();

    /// <summary>The view leaves its entity for good.</summary>
    void DoDeInitialize();

    /// <summary>The entity, or one above it, has changed.</summary>
    /// <param name="immediately">Jump there: the view is new, or time was moved.</param>
    void ApplyState(float deltaTime, bool immediately);

    /// <summary>Called in each frame.</summary>
    void DoUpdate(float deltaTime);

    /// <summary>Starts the particles anew as they would look by now.</summary>
    /// <param name="time">Age of the view in seconds.</param>
    void SimulateParticles(float time, uint seed);

    void UpdateParticlesSimulation(float deltaTime);
}

/// <summary>What hands out an entity's view.</summary>
public interface IViewModule : IModuleBase
{
    /// <summary>The view of the entity, or of an earlier one that had its id and has not been replaced yet; none when nothing shows it.</summary>
    IView? GetViewByEntity(in Entity entity);
}
