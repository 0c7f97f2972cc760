namespace Hollin;

/// <summary>Where a <see cref="SingleConfig{T}"/> lies; without it, <c>configs/</c> and the name of its type.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SingleConfigResourceAttribute(string path) : Attribute
{
    public string path { get; } = path;
}

/// <summary>
/// A config that exists once, loaded on first use and kept until <see cref="Unload"/> or the engine's end.
/// <c>sealed class BattleTuning : SingleConfig&lt;BattleTuning&gt;</c>
/// </summary>
public abstract class SingleConfig<T> : ConfigAsset
    where T : SingleConfig<T>
{
    /// <summary>Throws an <see cref="AssetException"/> when the file is missing or broken.</summary>
    public static T instance => Engine.current.assets.Single<T>();

    /// <summary>Frees it; the next use loads it again.</summary>
    public static void Unload() => Engine.current.assets.ReleaseSingle<T>();
}
