namespace Hollin;

/// <summary>The path of a <see cref="SingleConfig{T}"/>. By default it is <c>configs/</c> and the name of the type.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SingleConfigResourceAttribute(string path) : Attribute
{
    public string path { get; } = path;
}

/// <summary>
/// A config that exists only once. It is loaded on first use and kept until <see cref="Unload"/>, or until the engine ends. <c>sealed class BattleTuning :
/// SingleConfig&lt;BattleTuning&gt;</c>
/// </summary>
public abstract class SingleConfig<T> : ConfigAsset
    where T : SingleConfig<T>
{
    /// <summary>Throws an <see cref="AssetException"/> if the file is missing or invalid.</summary>
    public static T instance => Engine.current.assets.Single<T>();

    /// <summary>Releases the config. It is loaded again on its next use.</summary>
    public static void Unload() => Engine.current.assets.ReleaseSingle<T>();
}
