using SkiaSharp;

namespace Hollin.Desktop;

/// <summary>
/// Pixels in memory of its own that Skia fills. PERF: Skia paints plain colours and shadows ten times as fast in the
/// platform's own order of bytes, so red and blue change places at the end.
/// </summary>
sealed unsafe class SkiaSurface : IPaintSurface
{
    // A panel with its letters takes less time than workers need to wake up.
    const int fewPixels = 200_000;

    // Enough that a band with much to paint doesn't keep the others waiting.
    const int bandHeight = 64;

    readonly uint[] pixels;
    readonly Action<int> paintBand;
    System.Runtime.InteropServices.GCHandle pin;
    SKSurface? surface;
    SKPictureRecorder? recorder;
    SKPicture? recorded;
    int usedWidth, usedHeight;
    bool isPainted;

    public SkiaSurface(int width, int height)
    {
        (Width, Height) = (width, height);
        pixels = GC.AllocateUninitializedArray<uint>(width * height, pinned: true);
        pin = System.Runtime.InteropServices.GCHandle.Alloc(pixels, System.Runtime.InteropServices.GCHandleType.Pinned);
        paintBand = PaintBand;
    }

    public int Width { get; }
    public int Height { get; }

    public ReadOnlySpan<uint> Pixels
    {
        get
        {
            int count = usedWidth * usedHeight;
            if (recorder != null)
                PaintRecorded();
            else if (isPainted)
                SwapRedAndBlue(0, count);
            isPainted = false;
            return pixels.AsSpan(0, count);
        }
    }

    public IPainter Begin(int2 origin, float pixelsPerUnit, int width, int height)
    {
        isPainted = true;
        StopRecording();
        var canvas = width * height < fewPixels ? DirectCanvas(width, height) : RecordingCanvas(width, height);
        canvas.Save();
        canvas.Translate(-origin.x, -origin.y);
        canvas.Scale(pixelsPerUnit);
        return new SkiaPainter(canvas);
    }

    public void Dispose()
    {
        StopRecording();
        surface?.Dispose();
        surface = null;
        if (pin.IsAllocated)
            pin.Free();
    }

    SKCanvas DirectCanvas(int width, int height)
    {
        if (surface == null || width != usedWidth || height != usedHeight)
        {
            surface?.Dispose();
            (usedWidth, usedHeight) = (width, height);
            surface = SurfaceAt(0, height);
        }
        var canvas = surface.Canvas;
        canvas.RestoreToCount(1);
        canvas.ResetMatrix();
        canvas.Clear(SKColors.Transparent);
        return canvas;
    }

    // PERF: large pictures are written down and painted by all processors, in bands: a screen's first picture takes
    // 15 ms in place of 60.
    SKCanvas RecordingCanvas(int width, int height)
    {
        surface?.Dispose();
        surface = null;
        (usedWidth, usedHeight) = (width, height);
        recorder = new SKPictureRecorder();
        return recorder.BeginRecording(new SKRect(0, 0, width, height));
    }

    void PaintRecorded()
    {
        recorded = recorder!.EndRecording();
        Parallel.For(0, (usedHeight + bandHeight - 1) / bandHeight, paintBand);
        StopRecording();
    }

    void PaintBand(int band)
    {
        int top = band * bandHeight, height = Math.Min(bandHeight, usedHeight - top);
        using var part = SurfaceAt(top, height);
        part.Canvas.Clear(SKColors.Transparent);
        part.Canvas.Translate(0, -top);
        part.Canvas.DrawPicture(recorded);
        SwapRedAndBlue(top * usedWidth, height * usedWidth);
    }

    SKSurface SurfaceAt(int top, int height)
        => SKSurface.Create(new SKImageInfo(usedWidth, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul), AddressOf(top * usedWidth), usedWidth * sizeof(uint));

    void SwapRedAndBlue(int from, int count)
    {
        if (SKImageInfo.PlatformColorType == SKColorType.Bgra8888)
            SKSwizzle.SwapRedBlue(AddressOf(from), AddressOf(from), count);
    }

    nint AddressOf(int pixel) => pin.AddrOfPinnedObject() + pixel * sizeof(uint);

    void StopRecording()
    {
        recorded?.Dispose();
        recorder?.Dispose();
        (recorded, recorder) = (null, null);
    }
}
