#pragma warning disable RS0030 // Nothing that is simulated depends on it.
using System.Diagnostics;

namespace Loam.ECS.Pathfinding;

/// <summary>Measures how long something takes. Only for the log: peers get other times.</summary>
readonly struct LogTimer()
{
    readonly long start = Stopwatch.GetTimestamp();

    public double milliseconds => Stopwatch.GetElapsedTime(start).TotalMilliseconds;
}
