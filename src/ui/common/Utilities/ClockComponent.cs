using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>An hourglass icon and the time left.</summary>
public sealed class ClockComponent : Part
{
    readonly Countdown countdown;

    public ClockComponent(TextStyle? style = null)
    {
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

    /// <param name="end">In UTC; a time in the past shows zero.</param>
    public void Run(DateTime end)
    {
        if (end > Session.current.GetServerTime())
            countdown.Run(end);
        else
        {
            countdown.Stop();
            countdown.Text = MetagameUtils.GetFormattedTime(TimeSpan.Zero);
        }
    }

    public void Stop() => countdown.Stop();
}
