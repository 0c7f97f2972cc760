namespace Hollin;

/// <summary>The platform's support for two-dimensional painting. Main thread only.</summary>
public interface IPainting
{
    /// <summary>Converts text without line breaks, and with a single style and direction, to positioned glyphs.</summary>
    GlyphRun Shape(string text, int start, int length, TextStyle style, bool rightToLeft);

    /// <summary>The extent of the style's main font above and below the baseline.</summary>
    FontMetrics GetMetrics(TextStyle style);

    bool HasIcon(string name);

    IPaintSurface CreateSurface(int width, int height);

    /// <summary>Decodes a PNG, JPEG, GIF or WebP file. Animations have several frames.</summary>
    /// <exception cref="FormatException">The file isn't a valid picture.</exception>
    PictureFrame[] Decode(ReadOnlySpan<byte> file);

    /// <summary>Encodes a PNG file.</summary>
    byte[] Encode(Picture picture);
}

/// <param name="Ascent">Units above the baseline, positive.</param>
/// <param name="Descent">Units below it, positive.</param>
public readonly record struct FontMetrics(float Ascent, float Descent);

/// <param name="Seconds">Duration of the frame; 0 for a still picture.</param>
public readonly record struct PictureFrame(Picture Picture, float Seconds);

/// <summary>Pixels in memory on which a painter paints.</summary>
public interface IPaintSurface : IDisposable
{
    int Width { get; }
    int Height { get; }

    /// <summary>Clears the surface and resets clip and transform.</summary>
    /// <param name="origin">The pixel of the whole picture at the surface's upper left corner.</param>
    /// <param name="pixelsPerUnit">Size of a unit.</param>
    /// <param name="width">Used part of the surface.</param>
    /// <param name="height">Used part of the surface.</param>
    IPainter Begin(int2 origin, float pixelsPerUnit, int width, int height)
    {
        Begin(width, height);
        return Place(int2.zero, new int2(width, height), origin, pixelsPerUnit);
    }

    /// <summary>
    /// Clears the surface for several pictures, which are painted after a call of <see cref="Place"/> each. Pixels between them can have any colour.
    /// </summary>
    /// <param name="width">Used part of the surface.</param>
    /// <param name="height">Used part of the surface.</param>
    void Begin(int width, int height);

    /// <summary>Starts the next picture. Nothing is painted outside of it.</summary>
    /// <param name="corner">Its position on the surface.</param>
    /// <param name="size">Its size in pixels.</param>
    /// <param name="origin">The pixel of the whole picture at its upper left corner.</param>
    /// <param name="pixelsPerUnit">Size of a unit.</param>
    IPainter Place(int2 corner, int2 size, int2 origin, float pixelsPerUnit);

    /// <summary>Premultiplied RGBA in rows without gaps, the upper row first. Valid until the next <see cref="Begin(int, int)"/>.</summary>
    ReadOnlySpan<uint> Pixels { get; }
}
