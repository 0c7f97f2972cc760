namespace Hollin;

/// <summary>What a platform gives for two-dimensional pictures. Main thread only.</summary>
public interface IPainting
{
    /// <summary>Turns a piece of text without line breaks, all of one style and direction, into placed glyphs.</summary>
    GlyphRun Shape(string text, int start, int length, TextStyle style, bool rightToLeft);

    /// <summary>How far the style's main font reaches above and below the line on which letters stand.</summary>
    FontMetrics GetMetrics(TextStyle style);

    bool HasIcon(string name);

    IPaintSurface CreateSurface(int width, int height);

    /// <summary>A PNG, JPEG, GIF or WebP file; animated ones give several frames.</summary>
    /// <exception cref="FormatException">The bytes are no picture.</exception>
    PictureFrame[] Decode(ReadOnlySpan<byte> file);

    /// <summary>A PNG file.</summary>
    byte[] Encode(Picture picture);
}

/// <param name="Ascent">Units above the baseline, positive.</param>
/// <param name="Descent">Units below it, positive.</param>
public readonly record struct FontMetrics(float Ascent, float Descent);

/// <param name="Seconds">How long the frame stays; 0 for a still picture.</param>
public readonly record struct PictureFrame(Picture Picture, float Seconds);

/// <summary>Pixels in memory that a painter fills.</summary>
public interface IPaintSurface : IDisposable
{
    int Width { get; }
    int Height { get; }

    /// <summary>Starts over: everything transparent, no clip, no movement.</summary>
    /// <param name="origin">The pixel of the whole picture that lies in the surface's upper left corner.</param>
    /// <param name="pixelsPerUnit">How large a unit is drawn.</param>
    /// <param name="width">Only this much of the surface is used.</param>
    /// <param name="height">Only this much of the surface is used.</param>
    IPainter Begin(int2 origin, float pixelsPerUnit, int width, int height)
    {
        Begin(width, height);
        return Place(int2.zero, new int2(width, height), origin, pixelsPerUnit);
    }

    /// <summary>Starts over with room for several pictures, each painted after a call of <see cref="Place"/>. Pixels between them can have any
    /// colour.</summary>
    /// <param name="width">Only this much of the surface is used.</param>
    /// <param name="height">Only this much of the surface is used.</param>
    void Begin(int width, int height);

    /// <summary>Goes on with another picture. What is painted reaches nothing outside of it.</summary>
    /// <param name="corner">Where it lies on the surface.</param>
    /// <param name="size">Its pixels.</param>
    /// <param name="origin">The pixel of the whole picture that lies in its upper left corner.</param>
    /// <param name="pixelsPerUnit">How large a unit is drawn.</param>
    IPainter Place(int2 corner, int2 size, int2 origin, float pixelsPerUnit);

    /// <summary>Premultiplied RGBA, rows without gaps, upper row first. Valid until it starts over.</summary>
    ReadOnlySpan<uint> Pixels { get; }
}
