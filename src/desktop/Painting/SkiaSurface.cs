using SkiaSharp;

namespace Hollin.Desktop;

/// <summary>
/// Pixels in memory of its own that Skia fills. PERF: Skia paints plain colours and shadows ten times as fast in the
/// platform's own order of bytes, so red and blue change places at the end.
/// </summary>
sealed unsafe class SkiaSurface : IPaintSurface
{
    readonly uint[] pixels;
    System.Runtime.InteropServices.GCHandle pin;
    SKSurface? surface;
    int usedWidth, usedHeight;
    bool isPainted;

    public SkiaSurface(int width, int height)
    {
        (Width, Height) = (width, height);
        pixels = GC.AllocateUninitializedArray<uint>(width * height, pinned: true);
        pin = System.Runtime.InteropServices.GCHandle.Alloc(pixels, System.Runtime.InteropServices.GCHandleType.Pinned);
    }

    public int Width { get; }
    public int Height { get; }

    public ReadOnlySpan<uint> Pixels
    {
        get
        {
            int count = usedWidth * usedHeight;
            if (isPainted && SKImageInfo.PlatformColorType == SKColorType.Bgra8888)
                SKSwizzle.SwapRedBlue(pin.AddrOfPinnedObject(), pin.AddrOfPinnedObject(), count);
            isPainted = false;
            return pixels.AsSpan(0, count);
        }
    }

    public IPainter Begin(int2 origin, float pixelsPerUnit, int width, int height)
    {
        if (surface == null || width != usedWidth || height != usedHeight)
        {
            surface?.Dispose();
            (usedWidth, usedHeight) = (width, height);
            var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
            surface = SKSurface.Create(info, pin.AddrOfPinnedObject(), width * 4);
        }
        isPainted = true;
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
