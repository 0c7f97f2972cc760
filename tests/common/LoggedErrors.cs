using System.Reflection;
using Xunit.v3;

[assembly: Hollin.Testing.FailsOnLoggedErrors]

namespace Hollin.Testing;

/// <summary>
/// Errors that the program logged while a test ran. Loops over systems, scripts and views go on after a fault and only log
/// it, so a test would pass all the same. Here it fails with the first one, unless it has taken them.
/// </summary>
static class LoggedErrors
{
    static readonly List<string> errors = [];

    static LoggedErrors() => Log.MessageLogged += Keep;

    /// <summary>What was logged since the last call; the test expects it.</summary>
    public static List<string> Take()
    {
        lock (errors)
        {
            var taken = errors.ToList();
            errors.Clear();
            return taken;
        }
    }

    public static void AssertNone()
    {
        var left = Take();
        if (left.Count > 0)
            Assert.Fail($"{left.Count} errors were logged. The first:\n{string.Join('\n', left.Distinct().Take(3))}");
    }

    static void Keep(LogType type, string message)
    {
        if (type is not (LogType.Error or LogType.Exception or LogType.Assert))
            return;
        lock (errors)
            errors.Add(message);
    }
}

[AttributeUsage(AttributeTargets.Assembly)]
sealed class FailsOnLoggedErrorsAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo methodUnderTest, IXunitTest test) => LoggedErrors.Take();

    public override void After(MethodInfo methodUnderTest, IXunitTest test) => LoggedErrors.AssertNone();
}
