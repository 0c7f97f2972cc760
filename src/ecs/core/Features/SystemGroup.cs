namespace Loam.ECS;

/// <summary>The systems of a feature. Groups run in the order in which their features were constructed.</summary>
public sealed class SystemGroup
{
    public readonly string name;
    public readonly World world;
    public readonly RuntimeSystem runtimeSystem = new();

    public SystemGroup(World world, string name)
    {
        this.world = world ?? throw new SystemGroupRegistryException();
        this.name = name;
        world.AddSystemGroup(this);
    }

    public bool HasSystem<TSystem>()
        where TSystem : class => runtimeSystem.Get<TSystem>() != null;

    public TSystem? GetSystem<TSystem>()
        where TSystem : class => runtimeSystem.Get<TSystem>();

    /// <summary>False if the group already has such a system, or if the system can't be added.</summary>
    public bool AddSystem<TSystem>()
        where TSystem : class, ISystemBase, new() => !HasSystem<TSystem>() && AddSystem(new TSystem());

    /// <inheritdoc cref="AddSystem{TSystem}"/>
    public bool AddSystem(ISystemBase instance)
    {
        world.MakeCurrent();
        instance.world = world;
        if (instance is ISystemValidation validation && !validation.CanBeAdded())
            return false;
        runtimeSystem.Add(instance);
        return true;
    }
}
