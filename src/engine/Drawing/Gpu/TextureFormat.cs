namespace Hollin;

public enum TextureFormat
{
    /// <summary>Four bytes: red, green, blue, alpha.</summary>
    Rgba8,

    /// <summary>One byte, which shaders read as <c>.r</c>.</summary>
    R8,

    /// <summary>Only for the depth of render targets.</summary>
    Depth,
}
