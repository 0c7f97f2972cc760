namespace Hollin;

/// <summary>
/// A picture that can be drawn into, and read in later passes. Row 0 is the lowest one, as everywhere in shaders: clip position p is at <c>p * 0.5 +
/// 0.5</c>.
/// </summary>
public sealed class RenderTarget : IDisposable
{
    readonly IGpu gpu = Engine.current.gpu;

    public RenderTarget(
        int width,
        int height,
        bool withDepth = true,
        TextureOptions options = TextureOptions.Smooth,
        string name = "",
        bool isUpsideDown = false
    )
    {
        color = new Texture(width, height, TextureFormat.Rgba8, options, name);
        depth = withDepth ? new Texture(width, height, TextureFormat.Depth, TextureOptions.None, name) : null;
        this.isUpsideDown = isUpsideDown;
        id = gpu.CreateTarget(this);
    }

    public Texture color { get; }

    /// <summary>Shaders can read it too, from 0 (near) to 1.</summary>
    public Texture? depth { get; }

    /// <summary>Row 0 is the uppermost one. The code that draws into the target must do so, too.</summary>
    public bool isUpsideDown { get; }

    public int width => color.width;
    public int height => color.height;
    public int2 size => color.size;
    public uint id { get; private set; }

    /// <summary>The upright picture. Waits for the GPU, so don't call it in a running game.</summary>
    public Picture ReadPicture()
    {
        var pixels = color.Read();
        FlipRows(pixels, width * 4);
        return new Picture(width, height, pixels);
    }

    public void Dispose()
    {
        if (id == 0)
            return;
        gpu.DeleteTarget(this);
        id = 0;
        color.Dispose();
        depth?.Dispose();
    }

    internal static void FlipRows(Span<byte> pixels, int rowBytes)
    {
        var spare = new byte[rowBytes];
        for (int top = 0, bottom = pixels.Length / rowBytes - 1; top < bottom; top++, bottom--)
        {
            var a = pixels.Slice(top * rowBytes, rowBytes);
            var b = pixels.Slice(bottom * rowBytes, rowBytes);
            a.CopyTo(spare);
            b.CopyTo(a);
            spare.CopyTo(b);
        }
    }
}
