namespace Orrery.App;

/// <param name="Texture">Square.</param>
/// <param name="Delay">Seconds that it is shown.</param>
public sealed record GifFrame(Picture Texture, float Delay);

public sealed record Gif(IReadOnlyList<GifFrame> Frames);
