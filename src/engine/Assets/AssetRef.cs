namespace Hollin;

/// <summary>A reference to any type of asset.</summary>
public interface IAssetRef
{
    string? path { get; }
    Type assetType { get; }
}

/// <summary>Refers to an asset without loading it. Files contain the asset's path. Release the asset with the same owner that has loaded it.</summary>
public readonly record struct AssetRef<T>(string? path) : IAssetRef
    where T : class
{
    public bool isEmpty => string.IsNullOrEmpty(path);
    public Type assetType => typeof(T);

    /// <inheritdoc cref="Assets.Load{T}(string, object)"/>
    public T Load(object owner) => Engine.current.assets.Load<T>(Path(), owner);

    /// <inheritdoc cref="Assets.LoadAsync{T}(string, object)"/>
    public Task<T> LoadAsync(object owner) => Engine.current.assets.LoadAsync<T>(Path(), owner);

    /// <summary>Releases the asset for this owner. Does nothing if the owner hasn't loaded it.</summary>
    public void Unload(object owner)
    {
        if (!isEmpty)
            Engine.current.assets.Release<T>(path!, owner);
    }

    string Path() => isEmpty ? throw new AssetException($"An empty reference to a {typeof(T).Name} cannot be loaded. Ask isEmpty first.") : path!;
}
