using Grpc.Core;

namespace Orrery.Meta;

/// <summary>The session with the backend, as the services of this floor use it.</summary>
static class Server
{
    /// <summary>Without a login every call fails like one that was cut off.</summary>
    public static ServiceClients calls =>
        Session.current is { status: Session.Status.LoggedIn } session
            ? session.services
            : throw new RpcException(new Status(StatusCode.Cancelled, "Nobody is logged in."));

    public static ServerEvents events => Session.current.serverEvents;

    /// <summary>In UTC. All dates of the server are compared with it.</summary>
    public static DateTime now => Session.current.GetServerTime();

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
        catch (RpcException e) when (!Trouble.IsRefusal(e))
        {
            Metagame.SetOutdated();
            throw;
        }
    }
}
