namespace Loam.ECS;

/// <summary>
/// A config by number, for components. It follows from the config's path, so every peer has the same one, whichever config
/// it met first. 0 is none.
/// </summary>
public readonly struct ConfigId<T>(int id) : IEquatable<ConfigId<T>>
    where T : ConfigBase
{
    public readonly int id = id;

    /// <summary>Null when the id is that of a config of another type.</summary>
    public T? GetData() => Worlds.current.GetConfigs().Get(id) as T;

    public static implicit operator ConfigId<T>(T? config) => new(Worlds.current.GetConfigs().AddOrGet(config));

    public static implicit operator T?(ConfigId<T> id) => id.GetData();

    public bool Equals(ConfigId<T> other) => id == other.id;

    public override bool Equals(object? other) => other is ConfigId<T> configId && Equals(configId);

    public override int GetHashCode() => id;

    public static bool operator ==(ConfigId<T> a, ConfigId<T> b) => a.id == b.id;

    public static bool operator !=(ConfigId<T> a, ConfigId<T> b) => a.id != b.id;
}
