namespace Hollin;

public enum TextureFormat
{
    /// <summary>Four bytes: red, green, blue, alpha.</summary>
    Rgba8,

    /// <summary>One byte, read in a shader as <c>.r</c>.</summary>
    R8,

    /// <summary>Made by render targets only.</summary>
    Depth,
}
