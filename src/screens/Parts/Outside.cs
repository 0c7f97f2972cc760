namespace Hollin.Screens;

/// <summary>
/// Calls what others have left to be called while parts come and go. When one of them fails, the log gets the reason, and the
/// others still hear: a screen that stops half-way would keep whoever waits for its end.
/// </summary>
static class Outside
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
