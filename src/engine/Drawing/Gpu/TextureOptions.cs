namespace Hollin;

[Flags]
public enum TextureOptions
{
    /// <summary>Sharp pixels. Outside of the texture, the edge pixels are repeated.</summary>
    None = 0,

    /// <summary>Blends neighbouring pixels.</summary>
    Smooth = 1,

    /// <summary>Repeats the texture outside of 0 to 1.</summary>
    Repeat = 2,

    /// <summary>Adds smaller copies, for textures that are drawn much smaller. They are created once, from the initial pixels.</summary>
    Mipmaps = 4,
}
