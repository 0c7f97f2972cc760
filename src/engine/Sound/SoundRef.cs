namespace Hollin;

/// <summary>The name of a sound in <c>content/sounds/</c>, which is written as a string in files. Empty for silence.</summary>
public readonly record struct SoundRef(string? path) : IAssetRef
{
    public bool isEmpty => string.IsNullOrEmpty(path);
    public Type assetType => typeof(SoundRecipe);

    /// <summary>Plays it with the same volume everywhere.</summary>
    public PlayingSound? Play() => Engine.current.sounds.Play(this);

    /// <summary>Plays it at a position in the world.</summary>
    public PlayingSound? Play(float3 at) => Engine.current.sounds.Play(this, at);
}
