namespace Hollin;

/// <summary>Time of the drawn game, moved once a frame. The simulation has ticks of its own.</summary>
public sealed class GameTime
{
    /// <summary>Seconds since the frame before, times <see cref="scale"/>.</summary>
    public float delta { get; private set; }

    /// <summary>Seconds since the frame before, whatever the scale.</summary>
    public float unscaledDelta { get; private set; }

    /// <summary>Scaled seconds since start.</summary>
    public double now { get; private set; }

    /// <summary>Real seconds since start; neither pause nor speed changes it.</summary>
    public double unscaledNow { get; private set; }

    /// <summary>
    /// Real seconds since start in larger steps, for what breathes and twinkles on a screen at rest: all of it moves in the same
    /// frames, and those between need no picture.
    /// </summary>
    public double calmNow { get; private set; }

    /// <summary>What <see cref="calmNow"/> has moved in this frame, 0 in most.</summary>
    public float calmDelta { get; private set; }

    /// <summary>The least that <see cref="calmNow"/> moves at a time. With 0 it is <see cref="unscaledNow"/>.</summary>
    public float calmStep { get; set; }

    /// <summary>Real seconds until <see cref="calmNow"/> moves again.</summary>
    public double untilCalm => Math.Max(0.0, calmNow + calmStep - unscaledNow);

    /// <summary>The date and time of day. The window sets it to the machine's clock; in between it moves with the frames.</summary>
    public DateTimeOffset utcNow { get; set; } = DateTimeOffset.UtcNow;

    public int frameCount { get; private set; }

    /// <summary>1 is normal speed, 0 a pause.</summary>
    public float scale { get; set; } = 1f;

    /// <summary>Frames a second that the window aims at; 0 leaves it to the screen.</summary>
    public int targetFrameRate { get; set; } = 60;

    internal void Advance(float realSeconds)
    {
        unscaledDelta = math.max(0f, realSeconds);
        delta = unscaledDelta * scale;
        now += delta;
        unscaledNow += unscaledDelta;
        calmDelta = unscaledNow - calmNow >= calmStep - 0.001 ? (float)(unscaledNow - calmNow) : 0f;
        if (calmDelta > 0f)
            calmNow = unscaledNow;
        utcNow += TimeSpan.FromSeconds(unscaledDelta);
        frameCount++;
    }
}
