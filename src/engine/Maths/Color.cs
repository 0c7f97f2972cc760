using System.Globalization;

namespace Hollin;

/// <summary>Red, green, blue and alpha from 0 to 1, not multiplied by alpha. To calculate with light, square them.</summary>
public struct Color(float r, float g, float b, float a = 1f) : IEquatable<Color>
{
    public float r = r,
        g = g,
        b = b,
        a = a;

    public static readonly Color white = new(1, 1, 1);
    public static readonly Color black = new(0, 0, 0);
    public static readonly Color clear = new(0, 0, 0, 0);

    /// <summary>Six or eight hexadecimal digits, with or without "#". Throws for anything else.</summary>
    public static Color Hex(string hex)
    {
        var digits = hex.AsSpan().TrimStart('#');
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint v))
            throw new FormatException($"\"{hex}\" is not a colour. Write it as RRGGBB or RRGGBBAA.");
        if (digits.Length == 6)
            v = v << 8 | 0xFF;
        return new Color((v >> 24) / 255f, (v >> 16 & 255) / 255f, (v >> 8 & 255) / 255f, (v & 255) / 255f);
    }

    /// <summary>Hue, saturation and brightness, each from 0 to 1.</summary>
    public static Color FromHsv(float hue, float saturation, float brightness, float alpha = 1f)
    {
        float Part(float shift)
        {
            float k = (shift + hue * 6f) % 6f;
            return brightness - brightness * saturation * math.saturate(math.min(k, 4f - k));
        }
        return new Color(Part(5f), Part(3f), Part(1f), alpha);
    }

    /// <inheritdoc cref="FromHsv"/>
    public readonly (float hue, float saturation, float brightness) ToHsv()
    {
        float high = math.max(r, math.max(g, b)),
            span = high - math.min(r, math.min(g, b));
        if (span <= 0f)
            return (0f, 0f, high);
        float sixths =
            high == r ? (g - b) / span
            : high == g ? 2f + (b - r) / span
            : 4f + (r - g) / span;
        return ((sixths + 6f) % 6f / 6f, span / high, high);
    }

    public readonly Color WithAlpha(float alpha) => new(r, g, b, alpha);

    public static Color Lerp(Color a, Color b, float t) => new(a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t);

    /// <summary>0xRRGGBBAA.</summary>
    public readonly uint ToRgba32() => Byte(r) << 24 | Byte(g) << 16 | Byte(b) << 8 | Byte(a);

    static uint Byte(float v) => (uint)(math.clamp(v, 0f, 1f) * 255f + 0.5f);

    public static Color operator *(Color c, float by) => new(c.r * by, c.g * by, c.b * by, c.a * by);

    public static Color operator *(Color c, Color by) => new(c.r * by.r, c.g * by.g, c.b * by.b, c.a * by.a);

    public static bool operator ==(Color x, Color y) => x.r == y.r && x.g == y.g && x.b == y.b && x.a == y.a;

    public static bool operator !=(Color x, Color y) => !(x == y);

    public readonly bool Equals(Color other) => this == other;

    public override readonly bool Equals(object? other) => other is Color o && this == o;

    public override readonly int GetHashCode() => HashCode.Combine(r, g, b, a);

    public override readonly string ToString() => ToRgba32().ToString("X8", CultureInfo.InvariantCulture);
}
