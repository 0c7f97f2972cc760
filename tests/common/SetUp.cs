namespace Hollin.Testing;

static class SetUp
{
    /// <summary>
    /// What a test's helper does when it is made. If that fails, the helper gives back what it has: nobody could dispose of
    /// it, and every later test would fail for want of an engine.
    /// </summary>
    public static void OrGiveBack(this IDisposable owner, Action setUp)
    {
        try
        {
            setUp();
        }
        catch
        {
            owner.Dispose();
            throw;
        }
    }
}
