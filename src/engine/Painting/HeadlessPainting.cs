namespace Hollin;

/// <summary>
/// Paints nothing. Every letter is half as wide as it is high, so that layouts and line breaks can be tested on any machine. The glyphs are the letters
/// themselves.
/// </summary>
public sealed class HeadlessPainting : IPainting
{
    public GlyphRun Shape(string text, int start, int length, TextStyle style, bool rightToLeft)
    {
        float step = style.Size * 0.5f + style.Tracking;
        var gaps = new float[length + 1];
        for (int i = 0; i <= length; i++)
            gaps[i] = (rightToLeft ? length - i : i) * step;
        return new GlyphRun
        {
            Style = style,
            Width = length * step,
            CaretPositions = gaps,
            Native = text.Substring(start, length),
        };
    }

    public FontMetrics GetMetrics(TextStyle style) => new(style.Size, style.Size * 0.25f);

    public bool HasIcon(string name) => true;

    public IPaintSurface CreateSurface(int width, int height) => new EmptySurface(width, height);

    public PictureFrame[] Decode(ReadOnlySpan<byte> file) => [new PictureFrame(new Picture(1, 1, new byte[4]), 0)];

    public byte[] Encode(Picture picture) => [];

    sealed class EmptySurface(int width, int height) : EmptyPainter, IPaintSurface
    {
        readonly uint[] pixels = new uint[width * height];
        int used;

        public int Width => width;
        public int Height => height;
        public ReadOnlySpan<uint> Pixels => pixels.AsSpan(0, used);

        public void Begin(int usedWidth, int usedHeight) => used = usedWidth * usedHeight;

        public IPainter Place(int2 corner, int2 size, int2 origin, float pixelsPerUnit) => this;

        public void Dispose() { }
    }
}
