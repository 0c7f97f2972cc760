using Loam.ECS;

namespace Backend.Matches;

/// <summary>
/// For which moments a player's commands count: for their own when they come at most a second late, and after a broken line a little
/// later. None is lost: what comes still later counts for the earliest moment that is left. All in seconds of the match.
/// </summary>
/// <param name="isAlone">A bot waits while the player's machine stands still, so his battle may lie behind the server's clock.</param>
internal sealed class CommandTimes(bool isAlone)
{
    /// <summary>No battle is further ahead of the match's clock.</summary>
    public const double Window = 1;

    // Among people nobody makes a habit of it. A bot bears any line.
    const double TimeBetweenBreaks = 15;

    // A line that is back brings what was said meanwhile. Who plays alone also tells how far he is, every two seconds.
    readonly double timeToCatchUp = isAlone ? 5 : 2;

    double brokenAt,
        backAt = double.NegativeInfinity,
        behind;

    /// <summary>Where his battle is.</summary>
    public double At(double now) => now - behind;

    /// <summary>His line was laid, or laid anew.</summary>
    /// <param name="lastSign">Until when he has surely known how the match goes.</param>
    public void BeginLine(double now, double lastSign)
    {
        if (!isAlone && now - backAt <= TimeBetweenBreaks)
            return;
        (brokenAt, backAt) = (At(lastSign), now);
        if (isAlone)
            behind = now - brokenAt;
    }

    /// <summary>He tells where his battle is.</summary>
    public void Tell(double now, double place)
    {
        if (isAlone && IsCatchingUp(now))
            behind = Math.Clamp(now - place, 0, now - brokenAt);
    }

    /// <summary>No command may count for an earlier moment. Among people nobody answers for long what he has seen coming.</summary>
    public double Earliest(double now)
    {
        double earliest = (IsCatchingUp(now) ? Math.Min(brokenAt, At(now)) : At(now)) - Window;
        return isAlone ? earliest : Math.Max(earliest, now - NetworkModuleBase.mostHindsight);
    }

    // How far he is after a break is only known when he has told it.
    public double Latest(double now) => (IsCatchingUp(now) ? now : At(now)) + Window;

    bool IsCatchingUp(double now) => now - backAt <= timeToCatchUp;
}
