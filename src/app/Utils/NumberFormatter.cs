using System.Globalization;

namespace Orrery.App;

public static class NumberFormatter
{
    static readonly (int least, int droppedDigits, string suffix)[] steps = [(1_000_000_000, 7, "B"), (1_000_000, 4, "M"), (1_000, 1, "K")];

    /// <summary>"12.34K": at most two decimals, cut and not rounded, so that nobody seems to have more than he has.</summary>
    public static string FormatKMB(int number)
    {
        if (number < 0)
            return "-";
        string digits = number.ToString(CultureInfo.InvariantCulture);
        foreach (var (least, droppedDigits, suffix) in steps)
            if (number >= least)
                return digits[..^droppedDigits].Insert(digits.Length - droppedDigits - 2, ".").TrimEnd('0').TrimEnd('.') + suffix;
        return digits;
    }
}
