using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The time that is left until a moment on the server's clock. The text changes once a second.</summary>
public sealed class Countdown : Label, IEachFrame
{
    Func<TimeSpan, string> format = MetagameUtils.GetFormattedTime;
    TextRef? sentence;
    DateTime end;
    long shown = -1;

    public Countdown(TextStyle? style = null)
        : base("", style ?? Theme.Note with { Color = Theme.Amber }) => MaxLines = 1;

    /// <summary>Once for each <see cref="Run"/>, when nothing is left.</summary>
    public Action? Ended { get; set; }

    public bool IsRunning { get; private set; }

    /// <param name="newFormat">How the time is written; "2d 05h 07m", "05h 07m 09s" or "07m 09s" when none is given.</param>
    /// <param name="newSentence">Around the time, which is its only argument.</param>
    public void Run(DateTime newEnd, Func<TimeSpan, string>? newFormat = null, TextRef? newSentence = null)
    {
        (end, format, sentence) = (newEnd, newFormat ?? MetagameUtils.GetFormattedTime, newSentence);
        (IsRunning, shown) = (true, -1);
        OnFrame(0);
    }

    /// <summary>The text stays.</summary>
    public void Stop() => IsRunning = false;

    public void OnFrame(float seconds)
    {
        if (!IsRunning)
            return;
        var left = end - Session.current.GetServerTime();
        long whole = Math.Max(0, (long)left.TotalSeconds);
        if (whole != shown)
        {
            shown = whole;
            string time = format(TimeSpan.FromSeconds(whole));
            Text = sentence == null ? time : sentence.With(time);
        }
        if (left > TimeSpan.Zero)
            return;
        IsRunning = false;
        Ended?.Invoke();
    }

    protected override void OnReturnToPool() => IsRunning = false;
}
