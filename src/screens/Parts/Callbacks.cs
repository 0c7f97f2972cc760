namespace Hollin.Screens;

/// <summary>
/// Runs callbacks of other code while parts are shown and hidden. If one fails, the error is logged and the others still run: a screen that stops halfway
/// would block everything that waits for it to close.
/// </summary>
static class Callbacks
{
    public static void Run(Action? calls)
    {
        foreach (var call in Delegate.EnumerateInvocationList(calls))
            try
            {
                call();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
    }
}
