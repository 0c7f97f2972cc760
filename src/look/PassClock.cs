using System.Diagnostics;

namespace Hollin.Look;

/// <summary>
/// What each pass of the picture costs, in milliseconds. While it is on, every pass waits for the GPU, so the whole
/// frame takes longer than without it.
/// </summary>
public sealed class PassClock
{
    // Share of the newest frame in the shown value.
    const float weight = 0.05f;

    readonly List<(string name, float milliseconds)> passes = [];
    readonly Stopwatch watch = new();
    int next;

    public bool isOn { get; set; }

    /// <summary>In their order; each is an average over the last half second or so.</summary>
    public IReadOnlyList<(string name, float milliseconds)> times => passes;

    internal void Start(bool isNewFrame = true)
    {
        if (!isOn)
            return;
        Engine.current.gpu.Finish();
        if (isNewFrame)
            next = 0;
        watch.Restart();
    }

    /// <summary>Ends a pass; the next one begins.</summary>
    internal void Lap(string pass)
    {
        if (!isOn)
            return;
        Engine.current.gpu.Finish();
        float milliseconds = (float)watch.Elapsed.TotalMilliseconds;
        if (next == passes.Count)
            passes.Add((pass, milliseconds));
        passes[next] = (pass, math.lerp(passes[next].milliseconds, milliseconds, weight));
        next++;
        watch.Restart();
    }
}
