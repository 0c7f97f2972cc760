namespace Loam.ECS;

/// <summary>The id of a config, for use in components. It is derived from the config's path, so it is the same on every peer. 0 for none.</summary>
public readonly struct ConfigId<T>(int id) : IEquatable<ConfigId<T>>
    where T : ConfigBase
{
    public readonly int id = id;

    /// <summary>Null if the id belongs to a config of another type.</summary>
    public T? GetData() => Worlds.current.GetConfigs().Get(id) as T;

    public static implicit operator ConfigId<T>(T? config) => new(Worlds.current.GetConfigs().AddOrGet(config));

    public static implicit operator T?(ConfigId<T> id) => id.GetData();

    public bool Equals(ConfigId<T> other) => id == other.id;

    public override bool Equals(object? other) => other is ConfigId<T> configId && Equals(configId);

    public override int GetHashCode() => id;

    public static bool operator ==(ConfigId<T> a, ConfigId<T> b) => a.id == b.id;

    public static bool operator !=(ConfigId<T> a, ConfigId<T> b) => a.id != b.id;
}
