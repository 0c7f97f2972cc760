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

    /// <summary>"04:05", and "01:04:05" from an hour on.</summary>
    public static string Digits(double seconds)
    {
        long s = Whole(seconds);
        return s < 3600
            ? string.Create(CultureInfo.InvariantCulture, $"{s / 60:00}:{s % 60:00}")
            : string.Create(CultureInfo.InvariantCulture, $"{s / 3600:00}:{s / 60 % 60:00}:{s % 60:00}");
    }

    /// <summary>The two largest parts: "2 d 3 h", "1 h 20 m", "5 m", "12 s".</summary>
    public static string Short(double seconds)
    {
        long s = Whole(seconds);
        var (large, small) = s switch
        {
            >= 86400 => ((s / 86400, "d"), (s / 3600 % 24, "h")),
            >= 3600 => ((s / 3600, "h"), (s / 60 % 60, "m")),
            >= 60 => ((s / 60, "m"), (s < 600 ? s % 60 : 0, "s")),
            _ => ((s, "s"), (0, "")),
        };
        string text = $"{large.Item1} {large.Item2}";
        return small.Item1 > 0 ? $"{text} {small.Item1} {small.Item2}" : text;
    }

    // A countdown shows 1 until it is over.
    static long Whole(double seconds) => (long)Math.Ceiling(Math.Max(0, seconds) - 0.001);
}
