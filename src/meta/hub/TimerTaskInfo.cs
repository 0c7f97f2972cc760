namespace Orrery.Meta;

/// <summary>When something is due, for countdowns on the screen.</summary>
public sealed class TimerTaskInfo
{
    /// <summary>In UTC, on the server's clock.</summary>
    public DateTime triggerTime;
}
