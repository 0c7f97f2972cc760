using System.Globalization;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>An hourglass and the time that is left.</summary>
public sealed class ClockComponent : Part
{
    readonly Func<TimeSpan, string>? format;
    readonly Countdown countdown;

    /// <param name="format">Of <see cref="Countdown.Run"/>.</param>
    public ClockComponent(Func<TimeSpan, string>? format = null, TextStyle? style = null)
    {
        this.format = format;
        var letters = style ?? Theme.Value with { Size = 23, Color = Theme.Amber };
        (Arrangement, Gap, Align) = (Arrangement.Row, 8, Place.Left);
        Children = [new Icon("TimerSandEmpty", letters.Size * 1.15f, letters.Color), countdown = new Countdown(letters)];
    }

    /// <summary>Runs when the time is up.</summary>
    public Action? Ended
    {
        get => countdown.Ended;
        set => countdown.Ended = value;
    }

    /// <param name="end">In UTC; what has passed shows as no time at all.</param>
    public void Run(DateTime end)
    {
        if (end > Net.Session.current.GetServerTime())
            countdown.Run(end, format);
        else
        {
            countdown.Stop();
            countdown.Text = (format ?? MetagameUtils.GetFormattedTime)(TimeSpan.Zero);
        }
    }

    public void Stop() => countdown.Stop();

    /// <summary>3d 05h, and in the last day 05:07:09 or 07:09.</summary>
    public static string DaysOrDigits(TimeSpan left) => left < TimeSpan.FromDays(1) ? Digits(left) : left.ToString(@"d\d\ hh\h", CultureInfo.InvariantCulture);

    /// <summary>3d 05:07:09, and in the last day 05:07:09 or 07:09.</summary>
    public static string DaysAndDigits(TimeSpan left) =>
        left < TimeSpan.FromDays(1) ? Digits(left) : left.ToString(@"d\d\ hh\:mm\:ss", CultureInfo.InvariantCulture);

    /// <summary>05:07:09, and in the last hour 07:09.</summary>
    public static string Digits(TimeSpan left) => TimeText.Digits(left.TotalSeconds);
}
