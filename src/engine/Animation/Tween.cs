namespace Hollin;

/// <summary>
/// A value on its way from one number to another. Fill the fields and hand it to <see cref="Tweens.Start"/>; a tween runs
/// once. Ends by itself when its <see cref="tag"/> is a scene object or script that has been destroyed.
/// </summary>
public sealed class Tween
{
    public float from;
    public float to = 1f;
    public float seconds = 1f;

    /// <summary>Seconds before it begins.</summary>
    public float delay;

    public Ease ease = Ease.Linear;

    /// <summary>Starts over at the end, for ever.</summary>
    public bool loop;

    /// <summary>Goes back to its beginning after it has reached the end.</summary>
    public bool reflect;

    /// <summary>Ignores pause and speed of the game, as the interface does.</summary>
    public bool unscaled;

    /// <summary>What <see cref="Tweens.Stop"/> finds it by: usually the object that it moves.</summary>
    public object? tag;

    /// <summary>Gets the value each frame: first at the start (after the delay, if there is one), last exactly at the end.</summary>
    public Action<float>? update;

    /// <summary>Runs once when it has reached its end.</summary>
    public Action? complete;

    /// <summary>Runs once when it was stopped before its end.</summary>
    public Action? cancel;

    /// <summary>How far it is, 0 to 1, before easing. Set it, and <see cref="direction"/>, to go on where another tween was.</summary>
    public float progress;

    /// <summary>1 on the way to the end, -1 on the way back.</summary>
    public int direction = 1;

    internal float waited;
    internal bool isStarted;

    public bool isOver { get; internal set; }

    /// <summary>Ends it where it is and tells nobody.</summary>
    public void Drop() => isOver = true;

    public float value => from + (to - from) * Easing.Evaluate(ease, progress);

    /// <summary>True when it has reached its end.</summary>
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
        // The way there and back is a circle of length 2.
        float around = direction > 0 ? at : 2f - at;
        around -= 2f * MathF.Floor(around / 2f);
        (progress, direction) = around <= 1f ? (around, 1) : (2f - around, -1);
        return false;
    }
}
