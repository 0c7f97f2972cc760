using SkiaSharp;

namespace Hollin.Desktop;

/// <summary>Pixels in memory of its own that Skia fills.</summary>
sealed unsafe class SkiaSurface : IPaintSurface
{
    readonly uint[] pixels;
    System.Runtime.InteropServices.GCHandle pin;
    SKSurface? surface;
    int usedWidth, usedHeight;

    public SkiaSurface(int width, int height)
    {
        (Width, Height) = (width, height);
        pixels = GC.AllocateUninitializedArray<uint>(width * height, pinned: true);
        pin = System.Runtime.InteropServices.GCHandle.Alloc(pixels, System.Runtime.InteropServices.GCHandleType.Pinned);
    }

    public int Width { get; }
    public int Height { get; }
    public ReadOnlySpan<uint> Pixels => pixels.AsSpan(0, usedWidth * usedHeight);

    public IPainter Begin(int2 origin, float pixelsPerUnit, int width, int height)
    {
        if (surface == null || width != usedWidth || height != usedHeight)
        {
            surface?.Dispose();
            (usedWidth, usedHeight) = (width, height);
            var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
            surface = SKSurface.Create(info, pin.AddrOfPinnedObject(), width * 4);
        }
        var canvas = surface!.Canvas;
        canvas.RestoreToCount(1);
        canvas.ResetMatrix();
        canvas.Clear(SKColors.Transparent);
        canvas.Save();
        canvas.Translate(-origin.x, -origin.y);
        canvas.Scale(pixelsPerUnit);
        return new SkiaPainter(canvas);
    }

    public void Dispose()
    {
        surface?.Dispose();
        surface = null;
        if (pin.IsAllocated)
            pin.Free();
    }
}
