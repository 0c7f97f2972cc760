namespace Hollin;

public static class PictureParts
{
    /// <summary>Scales a part of a picture to a size in pixels.</summary>
    /// <param name="part">From (0, 0) at the lower left to (1, 1).</param>
    public static Picture Cut(this IPainting painting, Picture picture, Rect part, int width, int height)
    {
        var pixels = new Rect(part.x * picture.Width, (1f - part.yMax) * picture.Height, part.width * picture.Width, part.height * picture.Height);
        using var surface = painting.CreateSurface(width, height);
        surface.Begin(int2.zero, 1f, width, height).Draw(picture, new Rect(0, 0, width, height), pixels);
        return new Picture(width, height, System.Runtime.InteropServices.MemoryMarshal.AsBytes(surface.Pixels).ToArray());
    }
}
