namespace Loam.ECS;

/// <summary>A system with access to its world.</summary>
public abstract class SystemBase : ISystem
{
    public World world { get; set; } = null!;

    /// <inheritdoc cref="ISystemBase.OnConstruct"/>
    public virtual void OnConstruct() { }

    /// <inheritdoc cref="ISystemBase.OnDeconstruct"/>
    public virtual void OnDeconstruct() { }

    /// <summary>The world's feature of this type. All features of a list exist before the first system is constructed.</summary>
    /// <exception cref="InvalidOperationException">The world doesn't have it.</exception>
    protected TFeature GetFeature<TFeature>()
        where TFeature : FeatureBase =>
        world.GetFeature<TFeature>()
        ?? throw new InvalidOperationException($"{GetType().Name} needs {typeof(TFeature).Name}, which is not among the world's features.");
}

public static class SystemInterfaceExtensions
{
    /// <summary>The world's feature of this type, or null.</summary>
    public static TFeature? GetFeature<TFeature>(this ISystemBase system)
        where TFeature : FeatureBase => system.world.GetFeature<TFeature>();

    /// <inheritdoc cref="GetFeature{TFeature}(ISystemBase)"/>
    public static void GetFeature<TFeature>(this ISystemBase system, out TFeature feature)
        where TFeature : FeatureBase => feature = system.world.GetFeature<TFeature>()!;
}
