using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The time left until a moment on the server's clock. Updated once a second.</summary>
public sealed class Countdown : Label, IEachFrame
{
    Func<TimeSpan, string> format = MetagameUtils.GetFormattedTime;
    TextRef? sentence;
    DateTime end;
    long shown = -1;

    public Countdown(TextStyle? style = null)
        : base("", style ?? Theme.Note with { Color = Theme.Amber }) => MaxLines = 1;

    /// <summary>Called once for each <see cref="Run"/>, at the end.</summary>
    public Action? Ended { get; set; }

    public bool IsRunning { get; private set; }

    /// <param name="newFormat">The default writes "2d 05h 07m", "05h 07m 09s" or "07m 09s".</param>
    /// <param name="newSentence">A text around the time, its only argument.</param>
    public void Run(DateTime newEnd, Func<TimeSpan, string>? newFormat = null, TextRef? newSentence = null)
    {
        (end, format, sentence) = (newEnd, newFormat ?? MetagameUtils.GetFormattedTime, newSentence);
        (IsRunning, shown) = (true, -1);
        OnFrame(0);
    }

    /// <summary>Keeps the text.</summary>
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
