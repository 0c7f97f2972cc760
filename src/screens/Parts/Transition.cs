namespace Hollin.Screens;

/// <summary>How a part comes; it goes the same way back.</summary>
/// <param name="Seconds">Real time: a pause of the game does not stop it.</param>
public sealed record Transition(float Seconds, Ease Ease = Ease.OutCubic)
{
    /// <summary>Where it starts, compared with its place.</summary>
    public float2 Shift { get; init; }

    /// <summary>The size that it starts with, as a part of its own.</summary>
    public float Scale { get; init; } = 1;

    public bool Fades { get; init; } = true;

    /// <summary>Going takes this part of the time.</summary>
    public float HideSpeedUp { get; init; } = 0.7f;
}

/// <summary>A transition that is under way.</summary>
sealed class Motion(bool isShow, float seconds, Action? completed)
{
    readonly int startFrame = Engine.current.time.frameCount;

    public bool IsShow => isShow;
    public Action? Completed { get; set; } = completed;
    public float Elapsed { get; set; }

    /// <summary>
    /// It has begun in this frame. What comes moves from the next one on, which also paints it: building a screen and painting
    /// it would make one long frame.
    /// </summary>
    public bool IsNew => startFrame == Engine.current.time.frameCount;

    /// <summary>From 0 to 1.</summary>
    public float Progress => seconds <= 0 ? 1 : math.min(1f, Elapsed / seconds);
}
