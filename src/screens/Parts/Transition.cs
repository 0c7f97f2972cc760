namespace Hollin.Screens;

/// <summary>The animation with which a part appears. It disappears in reverse.</summary>
/// <param name="Seconds">Real time, which continues while the game is paused.</param>
public sealed record Transition(float Seconds, Ease Ease = Ease.OutCubic)
{
    /// <summary>The starting position, relative to the final one.</summary>
    public float2 Shift { get; init; }

    /// <summary>The starting size, as a factor.</summary>
    public float Scale { get; init; } = 1;

    public bool Fades { get; init; } = true;

    /// <summary>The part disappears in this fraction of the time.</summary>
    public float HideSpeedUp { get; init; } = 0.7f;
}

/// <summary>A running transition.</summary>
sealed class Motion(bool isShow, float seconds, Action? completed)
{
    readonly int startFrame = Engine.current.time.frameCount;

    public bool IsShow => isShow;
    public Action? Completed { get; set; } = completed;
    public float Elapsed { get; set; }

    /// <summary>
    /// The transition has started in this frame. It moves from the next one on, in which the part is also painted: creating and painting a screen in the
    /// same frame would take too long.
    /// </summary>
    public bool IsNew => startFrame == Engine.current.time.frameCount;

    /// <summary>From 0 to 1.</summary>
    public float Progress => seconds <= 0 ? 1 : math.min(1f, Elapsed / seconds);
}
