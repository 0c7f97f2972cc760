using System.Runtime.InteropServices;
using SkiaSharp;

namespace Hollin.Desktop;

public static class Screenshot
{
    /// <summary>Writes the window's picture as PNG. Between the frame's last drawing and the moment it is shown.</summary>
    public static void Save(IGpu gpu, string file) => File.WriteAllBytes(file, EncodePng(gpu.ReadScreen(), gpu.screenSize));

    /// <param name="rgba">Upper row first; its alpha is left out.</param>
    static byte[] EncodePng(byte[] rgba, int2 size)
    {
        var info = new SKImageInfo(size.x, size.y, SKColorType.Rgba8888, SKAlphaType.Opaque);
        var pin = GCHandle.Alloc(rgba, GCHandleType.Pinned);
        try
        {
            using var image = SKImage.FromPixels(info, pin.AddrOfPinnedObject(), info.RowBytes);
            using var png = image.Encode(SKEncodedImageFormat.Png, 100);
            return png.ToArray();
        }
        finally
        {
            pin.Free();
        }
    }
}
