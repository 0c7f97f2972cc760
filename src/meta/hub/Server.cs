using Grpc.Core;

namespace Orrery.Meta;

/// <summary>The session with the backend, as the services of this floor use it.</summary>
static class Server
{
    /// <summary>Without a login every call fails like one that was cut off.</summary>
    public static Net.Services calls =>
        Net.Session.current is { status: Net.Session.Status.LoggedIn } session
            ? session.services
            : throw new RpcException(new Status(StatusCode.Cancelled, "Nobody is logged in."));

    public static Net.ServerEvents events => Net.Session.current.serverEvents;

    /// <summary>In UTC. All dates of the server are compared with it.</summary>
    public static DateTime now => Net.Session.current.GetServerTime();

    public static Google.Protobuf.WellKnownTypes.Empty Empty => Net.Empty;

    /// <summary>
    /// For calls that take or give something. When the answer is lost, nobody here knows whether they did; the holdings
    /// are fetched anew then, and the failure goes on to the caller.
    /// </summary>
    public static async Task<T> Change<T>(AsyncUnaryCall<T> call)
    {
        try
        {
            return await call;
        }
        catch (RpcException e) when (!IsRefusal(e.StatusCode))
        {
            Metagame.SetOutdated();
            throw;
        }
    }

    /// <summary>Lets a call go on by itself. That it fails is worth a line in the log; nothing waits for it.</summary>
    public static void ForgetCall(this Task call) => call.OrWarning().Forget();

    /// <summary>Ends when the call has ended, well or badly. Failures that are not the connection's or the server's still throw.</summary>
    public static async Task OrWarning(this Task call)
    {
        try
        {
            await call;
        }
        catch (RpcException e)
        {
            if (e.StatusCode != StatusCode.Cancelled)
                Log.Warning($"The server could not be asked: {e.Status.StatusCode}, {e.Status.Detail}");
        }
    }

    /// <summary>The server has understood the call and left everything as it was.</summary>
    static bool IsRefusal(StatusCode status) =>
        status
            is StatusCode.InvalidArgument
                or StatusCode.NotFound
                or StatusCode.AlreadyExists
                or StatusCode.PermissionDenied
                or StatusCode.FailedPrecondition
                or StatusCode.OutOfRange
                or StatusCode.Unimplemented
                or StatusCode.Unauthenticated;
}
