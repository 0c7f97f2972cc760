namespace Hollin;

/// <summary>What all references have in common, whatever they point at.</summary>
public interface IAssetRef
{
    string? path { get; }
    Type assetType { get; }
}

/// <summary>
/// Points at an asset without loading it; in a file it is the asset's path as text. Load it for an owner and release
/// it with the same owner.
/// </summary>
public readonly record struct AssetRef<T>(string? path) : IAssetRef
    where T : class
{
    public bool isEmpty => string.IsNullOrEmpty(path);
    public Type assetType => typeof(T);

    /// <inheritdoc cref="Assets.Load{T}(string, object)"/>
    public T Load(object owner) => Engine.current.assets.Load<T>(Path(), owner);

    /// <inheritdoc cref="Assets.LoadAsync{T}(string, object)"/>
    public Task<T> LoadAsync(object owner) => Engine.current.assets.LoadAsync<T>(Path(), owner);

    /// <summary>The owner needs it no more. Harmless when it never loaded it.</summary>
    public void Unload(object owner)
    {
        if (!isEmpty)
            Engine.current.assets.Release<T>(path!, owner);
    }

    string Path() => isEmpty ? throw new AssetException($"An empty reference to a {typeof(T).Name} cannot be loaded. Ask isEmpty first.") : path!;
}
