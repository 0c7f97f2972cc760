namespace Orrery.App;

public static class ColorUtils
{
    /// <summary>Each part stops at its end; the hue does not go round. The result is opaque.</summary>
    public static Color AddHSVValues(Color sourceColor, float hAdd, float sAdd, float vAdd)
    {
        var (h, s, v) = sourceColor.ToHsv();
        return Color.FromHsv(math.saturate(h + hAdd), math.saturate(s + sAdd), math.saturate(v + vAdd));
    }
}
