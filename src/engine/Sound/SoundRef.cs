namespace Hollin;

/// <summary>Names a sound of <c>content/sounds/</c>; in a file it is that name as text. An empty one is silence.</summary>
public readonly record struct SoundRef(string? path) : IAssetRef
{
    public bool isEmpty => string.IsNullOrEmpty(path);
    public Type assetType => typeof(SoundRecipe);

    /// <summary>Heard alike wherever the listener is.</summary>
    public PlayingSound? Play() => Engine.current.sounds.Play(this);

    /// <summary>Heard from a place in the world.</summary>
    public PlayingSound? Play(float3 at) => Engine.current.sounds.Play(this, at);
}
