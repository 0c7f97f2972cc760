using System.Reflection;
using Xunit.v3;

[assembly: Hollin.Testing.FailsOnLoggedErrors]

namespace Hollin.Testing;

/// <summary>
/// Errors that the program logged during a test. Loops over systems, scripts and views only log exceptions and continue, so a test would pass. It
/// fails with the first error, unless it has called <see cref="Take"/>.
/// </summary>
static class LoggedErrors
{
    static readonly List<string> errors = [];

    static LoggedErrors() => Log.MessageLogged += Keep;

    /// <summary>Returns expected errors since the last call.</summary>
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
