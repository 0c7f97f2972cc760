namespace Orrery.App;

/// <summary>Which part of a picture is shown, as large as it fits.</summary>
/// <param name="scale">How much larger than to fit it is shown.</param>
/// <param name="xOffset">Where the part lies in the room that is left: 0 left, 1 right.</param>
/// <param name="yOffset">0 below, 1 above.</param>
/// <param name="maxTextureSize">Pixels of the longer side of the result.</param>
/// <param name="targetWidth">With <paramref name="targetHeight"/>, the shape of the result.</param>
public sealed record ImageCrop(float scale, float xOffset, float yOffset, int maxTextureSize, int targetWidth, int targetHeight)
{
    public Picture Cut(Picture source)
    {
        float aspect = targetWidth / (float)targetHeight;
        int width = Nearest(source.Width / scale),
            height = Nearest(width / aspect);
        if (source.Height / scale < height)
        {
            height = Nearest(source.Height / scale);
            width = Nearest(aspect * height);
        }
        int x = Math.Clamp((int)((source.Width - width) * xOffset), 0, source.Width - width),
            y = Math.Clamp((int)((source.Height - height) * yOffset), 0, source.Height - height);
        float ratio = width / (float)height;
        var (outWidth, outHeight) = ratio >= 1 ? (maxTextureSize, Nearest(maxTextureSize / ratio)) : (Nearest(ratio * maxTextureSize), maxTextureSize);
        var part = new Rect(x / (float)source.Width, y / (float)source.Height, width / (float)source.Width, height / (float)source.Height);
        return Engine.current.painting.Cut(source, part, outWidth, outHeight);
    }

    static int Nearest(float value) => (int)Math.Round((double)value);
}
