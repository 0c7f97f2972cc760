using System.Globalization;

namespace Orrery.Utils;

public static class PriceFormatHelper
{
    static readonly NumberFormatInfo nfi = new() { NumberGroupSeparator = " " };

    /// <summary>"1 234.56", or "1.2K" in the short form. Cut, not rounded.</summary>
    public static string ToFormattedString(decimal amount, bool isShortFormat)
    {
        if (isShortFormat && amount >= 1000)
            return Without(".0", (decimal.Floor(amount / 1000 * 10) / 10).ToString("0.0", nfi)) + "K";
        return Without(".00", (decimal.Floor(amount * 100) / 100).ToString("N2", nfi));
    }

    static string Without(string ending, string text) => text.EndsWith(ending, StringComparison.Ordinal) ? text[..^ending.Length] : text;
}
