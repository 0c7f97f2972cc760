namespace Hollin;

/// <summary>An immutable picture for the painter.</summary>
public sealed class Picture : IDisposable
{
    /// <param name="pixels">Premultiplied RGBA in rows without gaps, the upper row first. The picture keeps the array.</param>
    public Picture(int width, int height, byte[] pixels)
    {
        if (pixels.Length != width * height * 4)
            throw new ArgumentException($"{width} x {height} pixels take {width * height * 4} bytes, not {pixels.Length}.");
        (Width, Height, Pixels) = (width, height, pixels);
    }

    public int Width { get; }
    public int Height { get; }
    public float2 Size => new(Width, Height);
    public byte[] Pixels { get; }

    /// <summary>For the painter's own form of the picture. Disposed together with it.</summary>
    public IDisposable? Native { get; set; }

    public void Dispose()
    {
        Native?.Dispose();
        Native = null;
    }
}
