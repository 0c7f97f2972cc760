namespace Hollin;

/// <summary>
/// A config that exists once: <c>configs/NAME.json</c> with the name of its type, loaded on first use and kept as
/// long as the engine. <c>sealed class BattleTuning : SingleConfig&lt;BattleTuning&gt;</c>
/// </summary>
public abstract class SingleConfig<T> : ConfigAsset where T : SingleConfig<T>
{
    public static T instance => Engine.current.assets.Single<T>();
}
