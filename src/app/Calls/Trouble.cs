using Grpc.Core;

namespace Orrery.App;

/// <summary>
/// Tells what a player's wish can meet (a refusal, a cut line, a cancelled call) from errors of our own. Whoever catches
/// the failure of an operation hands it over here, so that no error passes for a refusal.
/// </summary>
public static class Trouble
{
    /// <summary>Writes a warning, but for an error of our own its stack, which fails the test that has caused it.</summary>
    /// <param name="what">For the log: what has not happened.</param>
    /// <returns>False for an error of our own.</returns>
    public static bool Report(Exception cause, string what)
    {
        if (IsExpected(cause))
        {
            Log.Warning($"{what}: {cause.Message}");
            return true;
        }
        Log.Exception(cause);
        return false;
    }

    /// <summary>Lets a call go on by itself. That it fails is worth a line in the log; nothing waits for it.</summary>
    public static void ForgetCall(this Task call) => call.OrWarning().Forget();

    /// <summary>Ends when the call has ended, well or badly. What is not the connection's or the server's still throws.</summary>
    public static async Task OrWarning(this Task call)
    {
        try
        {
            await call;
        }
        catch (RpcException e)
        {
            if (e.StatusCode != StatusCode.Cancelled)
                Report(e, "The server could not be asked");
        }
    }

    /// <summary>The server has understood the call and left everything as it was.</summary>
    public static bool IsRefusal(Exception cause) =>
        cause
            is RpcException
            {
                StatusCode: StatusCode.InvalidArgument
                    or StatusCode.NotFound
                    or StatusCode.AlreadyExists
                    or StatusCode.PermissionDenied
                    or StatusCode.FailedPrecondition
                    or StatusCode.OutOfRange
                    or StatusCode.Unimplemented
                    or StatusCode.Unauthenticated
            };

    static bool IsExpected(Exception cause) =>
        cause switch
        {
            OperationCanceledException or TroubleException => true,
            // The server's own code has thrown.
            RpcException { StatusCode: StatusCode.Unknown } => false,
            // The call never left, its answer made no sense here, or the session ended while it was coming in and could not be read any more.
            RpcException { StatusCode: StatusCode.Internal, Status.DebugException: { } inner } => inner
                is HttpRequestException
                    or IOException
                    or ObjectDisposedException
                    or InvalidOperationException { Source: "System.Net.Http" },
            RpcException => true,
            _ => false,
        };
}

/// <summary>An operation can't go on, and this side knows it without the server. Nobody has made a mistake.</summary>
public class TroubleException(string message, Exception? cause = null) : Exception(message, cause);
