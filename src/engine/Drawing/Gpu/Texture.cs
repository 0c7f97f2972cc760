using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>
/// A picture in the GPU's memory. Coordinate (0, 0) is the corner of the first uploaded pixel: the upper left one of
/// a decoded picture, the lower left one of a render target. Main thread only.
/// </summary>
public sealed class Texture : IDisposable
{
    readonly IGpu gpu;

    public Texture(int width, int height, TextureFormat format = TextureFormat.Rgba8, TextureOptions options = TextureOptions.Smooth, string name = "")
        : this(width, height, format, options, name, default) { }

    /// <param name="pixels">Rows without gaps. Colours for <see cref="BlendMode.Premultiplied"/> must be multiplied by their alpha.</param>
    public Texture(
        int width,
        int height,
        ReadOnlySpan<byte> pixels,
        TextureFormat format = TextureFormat.Rgba8,
        TextureOptions options = TextureOptions.Smooth,
        string name = ""
    )
        : this(width, height, format, options, name, pixels) { }

    /// <summary>A decoded or painted picture.</summary>
    public Texture(Picture picture, TextureOptions options = TextureOptions.Smooth, string name = "")
        : this(picture.Width, picture.Height, TextureFormat.Rgba8, options, name, picture.Pixels) { }

    Texture(int width, int height, TextureFormat format, TextureOptions options, string name, ReadOnlySpan<byte> pixels)
    {
        if (width <= 0 || height <= 0)
            throw new ArgumentException($"A texture of {width} x {height} pixels cannot be made.");
        this.width = width;
        this.height = height;
        this.format = format;
        this.options = options;
        this.name = name;
        if (!pixels.IsEmpty && pixels.Length != width * height * bytesPerPixel)
            throw new ArgumentException($"{width} x {height} pixels of {format} take {width * height * bytesPerPixel} bytes, not {pixels.Length}.");
        gpu = Engine.current.gpu;
        id = gpu.CreateTexture(this, pixels);
    }

    public string name { get; }
    public int width { get; }
    public int height { get; }
    public int2 size => new(width, height);
    public TextureFormat format { get; }
    public int bytesPerPixel => format == TextureFormat.R8 ? 1 : 4;
    public TextureOptions options { get; }

    /// <summary>The id of the GPU; 0 after <see cref="Dispose"/>.</summary>
    public uint id { get; private set; }

    /// <summary>The pixels that have changed since the overlay last showed the texture.</summary>
    internal Rect changed { get; set; }

    /// <summary>Replaces a rectangle. The rows of the given pixels have its width, without gaps.</summary>
    public void Write<T>(int x, int y, int regionWidth, int regionHeight, ReadOnlySpan<T> pixels)
        where T : unmanaged
    {
        var bytes = MemoryMarshal.AsBytes(pixels);
        if (x < 0 || y < 0 || x + regionWidth > width || y + regionHeight > height || bytes.Length < regionWidth * regionHeight * bytesPerPixel)
            throw new ArgumentException(
                $"{bytes.Length} bytes at ({x}, {y}), {regionWidth} x {regionHeight}, do not fit into \"{name}\" of {width} x {height}."
            );
        if (regionWidth <= 0 || regionHeight <= 0)
            return;
        changed = changed.Union(new Rect(x, y, regionWidth, regionHeight));
        gpu.WriteTexture(this, x, y, regionWidth, regionHeight, bytes);
    }

    /// <summary>Called by the GPU before it draws into the texture.</summary>
    public void NoteDrawing() => changed = new Rect(0, 0, width, height);

    /// <summary>All pixels in the texture's format. Waits for the GPU, so don't call it in a running game.</summary>
    public byte[] Read()
    {
        var pixels = new byte[width * height * bytesPerPixel];
        gpu.ReadTexture(this, pixels);
        return pixels;
    }

    public void Dispose()
    {
        if (id != 0)
            gpu.DeleteTexture(this);
        id = 0;
    }
}
