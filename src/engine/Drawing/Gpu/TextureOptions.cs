namespace Hollin;

[Flags]
public enum TextureOptions
{
    /// <summary>Sharp pixels; the edge pixel goes on outside.</summary>
    None = 0,

    /// <summary>Blends neighbouring pixels.</summary>
    Smooth = 1,

    /// <summary>Starts again outside of 0 to 1.</summary>
    Repeat = 2,

    /// <summary>Smaller copies for drawing it far reduced. They are made once, from the pixels given at creation.</summary>
    Mipmaps = 4,
}
