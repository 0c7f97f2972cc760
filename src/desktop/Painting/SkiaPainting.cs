using SkiaSharp;

namespace Hollin.Desktop;

/// <summary>Two-dimensional painting on the processor. Needs no window.</summary>
public sealed class SkiaPainting : IPainting
{
    readonly FontBook fonts = new();

    public SkiaPainting() => IconPaths.Prepare();

    public GlyphRun Shape(string text, int start, int length, TextStyle style, bool rightToLeft) =>
        TextShaper.Shape(fonts, text, start, length, style, rightToLeft);

    public FontMetrics GetMetrics(TextStyle style) => fonts.Find(style).GetMetrics(style.Size);

    public bool HasIcon(string name) => IconPaths.Find(name) != null;

    public IPaintSurface CreateSurface(int width, int height) => new SkiaSurface(width, height);

    public PictureFrame[] Decode(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data) ?? throw new FormatException("The file is no PNG, JPEG, GIF or WebP picture.");
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        var frames = new PictureFrame[Math.Max(1, codec.FrameCount)];
        var times = codec.FrameInfo;
        for (int i = 0; i < frames.Length; i++)
            frames[i] = new PictureFrame(Decode(codec, info, i, frames), times.Length > 1 ? MathF.Max(0.02f, times[i].Duration / 1000f) : 0);
        return frames;
    }

    public byte[] Encode(Picture picture)
    {
        using var png = picture.ToSkia().Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    static unsafe Picture Decode(SKCodec codec, SKImageInfo info, int frame, PictureFrame[] done)
    {
        // Frames after the first may hold only what differs from an earlier one.
        int before = frame > 0 ? codec.FrameInfo[frame].RequiredFrame : -1;
        var pixels = before >= 0 ? [.. done[before].Picture.Pixels] : new byte[info.BytesSize];
        fixed (byte* p = pixels)
        {
            var result = codec.GetPixels(info, (nint)p, new SKCodecOptions(frame, before));
            if (result is not (SKCodecResult.Success or SKCodecResult.IncompleteInput or SKCodecResult.ErrorInInput))
                throw new FormatException($"Frame {frame} of the picture cannot be read: {result}.");
        }
        return new Picture(info.Width, info.Height, pixels);
    }
}
