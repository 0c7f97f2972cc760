using System.Globalization;

namespace Hollin.Screens;

/// <summary>Durations as text.</summary>
public static class TimeText
{
    /// <summary>"4:05", and "1:04:05" from an hour on.</summary>
    public static string Clock(double seconds)
    {
        long s = Whole(seconds);
        return s < 3600
            ? string.Create(CultureInfo.InvariantCulture, $"{s / 60}:{s % 60:00}")
            : string.Create(CultureInfo.InvariantCulture, $"{s / 3600}:{s / 60 % 60:00}:{s % 60:00}");
    }

    // A countdown shows 1 until it is over.
    static long Whole(double seconds) => (long)Math.Ceiling(Math.Max(0, seconds) - 0.001);
}
