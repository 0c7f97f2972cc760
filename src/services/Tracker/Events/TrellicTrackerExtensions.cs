namespace Trellic.Event;

/// <summary>Turns names and values into a form that the collector accepts.</summary>
public static class TrellicTrackerExtensions
{
    const int maxFieldLength = 32,
        maxValueLength = 128;

    /// <summary>"Player-Id" becomes "player_id".</summary>
    public static string ToField(this string value) => StripField(FilterField(value.Replace(' ', '_').Replace('-', '_'))).ToLowerInvariant();

    public static string ToValue(this string value) => StripValue(FilterValue(value));

    public static bool IsKeyAllowed(char c) => char.IsLetterOrDigit(c) || c == '_';

    public static bool IsValueAllowed(char c) => c is >= ' ' and <= '~';

    public static string FilterField(string value) => string.Concat(value.Where(IsKeyAllowed));

    public static string FilterValue(string value) => string.Concat(value.Where(IsValueAllowed));

    public static string StripField(string value) => Strip(value, maxFieldLength);

    public static string StripValue(string value) => Strip(value, maxValueLength);

    static string Strip(string value, int length) => value.Length > length ? value[..length] : value;
}
