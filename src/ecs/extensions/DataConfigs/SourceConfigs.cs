namespace Loam.ECS;

/// <summary>The first config that was applied to the entity.</summary>
public struct SourceConfig : IStructComponent
{
    public ConfigId<DataConfig> config;
}

/// <summary>All other configs, in the order in which they were applied.</summary>
public struct SourceConfigs : IComponentDisposable<SourceConfigs>
{
    public Collections.LowLevel.List<ConfigId<DataConfig>> configs;

    public void OnDispose(ref MemoryAllocator allocator) => configs.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in SourceConfigs other) => configs.ReplaceWith(ref allocator, in other.configs);

    public void CopyFrom(ref MemoryAllocator allocator, in SourceConfigs other) => configs.CopyFrom(ref allocator, in other.configs);
}

/// <summary>Access to components that are read from an entity's configs. The last applied config takes precedence.</summary>
public static class EntityStaticExtensions
{
    public static T ReadStatic<T>(this in Entity entity)
        where T : struct, IComponentStatic => entity.TryReadStatic(out T value) ? value : default;

    public static bool HasStatic<T>(this in Entity entity)
        where T : struct, IComponentStatic => FindSource<T>(entity) != null;

    public static bool TryReadStatic<T>(this in Entity entity, out T value)
        where T : struct, IComponentStatic
    {
        value = default;
        return FindSource<T>(entity)?.TryRead(out value) ?? false;
    }

    /// <summary>Adds the config from which the source has the component, unless the entity already has such a component.</summary>
    public static void SetStatic<T>(this in Entity entity, in Entity source)
        where T : struct, IComponentStatic
    {
        if (!entity.HasStatic<T>() && FindSource<T>(source) is { } config)
            DataConfig.AddSource(entity, config);
    }

    static DataConfig? FindSource<T>(in Entity entity)
        where T : struct, IComponentStatic
    {
        var state = Worlds.current.currentState!;
        var further = state.Read<SourceConfigs>(entity).configs.AsSpan(in state.allocator);
        for (int i = further.Length - 1; i >= 0; i--)
            if (further[i].GetData() is { } config && config.Has<T>())
                return config;
        return state.Read<SourceConfig>(entity).config.GetData() is { } first && first.Has<T>() ? first : null;
    }
}
