using Backend.Matches;

namespace Backend.Tests;

public sealed class CommandTimesTests
{
    /// <param name="laid">When his line was laid, the last time anew.</param>
    /// <param name="lastSign">Until when he had surely heard of the match.</param>
    [Theory]
    // Among people: a second to either side.
    [InlineData(false, new double[] { 0 }, 0, 60, 59.1, true)]
    [InlineData(false, new double[] { 0 }, 0, 60, 60.9, true)]
    [InlineData(false, new double[] { 0 }, 0, 60, 58.9, false)]
    [InlineData(false, new double[] { 0 }, 0, 60, 61.1, false)]
    // What was said while the line was broken comes at once when it is back, and nobody answers for long what he has seen coming.
    [InlineData(false, new double[] { 0, 60 }, 55, 61, 59.1, true)]
    [InlineData(false, new double[] { 0, 60 }, 55, 61, 58.9, false)]
    [InlineData(false, new double[] { 0, 60 }, 59.5, 60, 58.6, true)]
    [InlineData(false, new double[] { 0, 60 }, 59.5, 60, 58.4, false)]
    [InlineData(false, new double[] { 0, 60 }, 55, 63, 61.5, false)]
    // Nobody makes a habit of it.
    [InlineData(false, new double[] { 0, 50, 60 }, 55, 61, 59.5, false)]
    // Against a bot: the same, in his own time. He came 20 s after the match was made.
    [InlineData(true, new double[] { 20 }, 0, 60, 39.1, true)]
    [InlineData(true, new double[] { 20 }, 0, 60, 38.9, false)]
    [InlineData(true, new double[] { 20 }, 0, 60, 60, false)]
    [InlineData(true, new double[] { 20, 300 }, 60, 301, 41, true)]
    [InlineData(true, new double[] { 20, 300 }, 60, 301, 38, false)]
    [InlineData(true, new double[] { 0, 55, 66 }, 50, 67, 50.5, true)]
    public void ACommandCountsForItsOwnTimeWhenItCouldNotComeSooner(bool isAlone, double[] laid, double lastSign, double now, double time, bool counts)
    {
        var times = new CommandTimes(isAlone);
        foreach (double start in laid)
            times.BeginLine(start, start == laid[0] ? (isAlone ? 0 : start) : lastSign);
        Assert.Equal(counts, time >= times.Earliest(now) && time <= times.Latest(now));
    }

    /// <summary>Or he would be called a liar for having closed his laptop.</summary>
    [Theory]
    [InlineData(40)]
    [InlineData(280)]
    public void ABotWaitsWhileThePlayersMachineSleeps(double place)
    {
        var times = new CommandTimes(isAlone: true);
        times.BeginLine(20, 0);
        times.BeginLine(300, 60);
        times.Tell(302, place + 2);
        times.Tell(304, place + 4);
        Assert.InRange(place + 100, times.Earliest(400), times.Latest(400));
        Assert.True(place + 98 < times.Earliest(400));
    }
}
