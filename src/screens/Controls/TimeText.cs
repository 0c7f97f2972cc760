using System.Globalization;

namespace Hollin.Screens;

/// <summary>Formats durations.</summary>
public static class TimeText
{
    /// <summary>"4:05", or "1:04:05" for an hour and more.</summary>
    public static string Clock(double seconds)
    {
        long s = Whole(seconds);
        return s < 3600
            ? string.Create(CultureInfo.InvariantCulture, $"{s / 60}:{s % 60:00}")
            : string.Create(CultureInfo.InvariantCulture, $"{s / 3600}:{s / 60 % 60:00}:{s % 60:00}");
    }

    // Rounded up, so that a countdown shows 0 only when it is over.
    static long Whole(double seconds) => (long)Math.Ceiling(Math.Max(0, seconds) - 0.001);
}
