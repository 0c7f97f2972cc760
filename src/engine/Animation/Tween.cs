namespace Hollin;

/// <summary>
/// Animates a value from one number to another. Fill the fields and pass it to <see cref="Tweens.Start"/>. A tween runs only once. It ends by itself when
/// its <see cref="tag"/> is a scene object or script that is destroyed.
/// </summary>
public sealed class Tween
{
    public float from;
    public float to = 1f;
    public float seconds = 1f;

    /// <summary>Seconds before it starts.</summary>
    public float delay;

    public Ease ease = Ease.Linear;

    /// <summary>Restarts at the end, forever.</summary>
    public bool loop;

    /// <summary>Runs back to the beginning after it has reached the end.</summary>
    public bool reflect;

    /// <summary>Ignores the game's speed and pauses, as the interface does.</summary>
    public bool unscaled;

    /// <summary>Identifies the tween for <see cref="Tweens.Stop"/>. Usually the animated object.</summary>
    public object? tag;

    /// <summary>Receives the value in each frame, starting with the exact first value (after the delay) and ending with the exact last one.</summary>
    public Action<float>? update;

    /// <summary>Runs once when the end is reached.</summary>
    public Action? complete;

    /// <summary>Runs once if the tween is stopped before its end.</summary>
    public Action? cancel;

    /// <summary>Progress from 0 to 1, before easing. Set it together with <see cref="direction"/> to continue another tween.</summary>
    public float progress;

    /// <summary>1 towards the end, -1 on the way back.</summary>
    public int direction = 1;

    internal float waited;
    internal bool isStarted;

    public bool isOver { get; internal set; }

    /// <summary>Ends the tween at its current value without any callback.</summary>
    public void Cancel() => isOver = true;

    public float value => from + (to - from) * Easing.Evaluate(ease, progress);

    /// <summary>Returns true when the end is reached.</summary>
    internal bool Advance(float delta)
    {
        if (seconds <= 0f)
        {
            progress = reflect ? 0f : 1f;
            return !loop;
        }
        float at = progress + direction * delta / seconds;
        if (!reflect)
        {
            progress =
                at < 1f ? at
                : loop ? at - MathF.Floor(at)
                : 1f;
            return at >= 1f && !loop;
        }
        if (!loop && direction < 0 && at <= 0f || !loop && at >= 2f)
        {
            progress = 0f;
            return true;
        }
        // Both directions together form a circle of length 2.
        float around = direction > 0 ? at : 2f - at;
        around -= 2f * MathF.Floor(around / 2f);
        (progress, direction) = around <= 1f ? (around, 1) : (2f - around, -1);
        return false;
    }
}
