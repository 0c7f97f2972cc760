using System.Collections.Concurrent;
using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Backend.Hosting;

/// <summary>So many connections may come from one address of another machine. Without it, one could take all the places.</summary>
internal sealed class NeighbourLimit
{
    // A game takes up to ten; whole families share an address.
    const int Most = 200;

    readonly ConcurrentDictionary<IPAddress, int> connections = new();

    public ConnectionDelegate Guard(ConnectionDelegate next) =>
        async connection =>
        {
            if ((connection.RemoteEndPoint as IPEndPoint)?.Address is not { } address || IPAddress.IsLoopback(address))
            {
                await next(connection);
                return;
            }
            try
            {
                if (connections.AddOrUpdate(address, 1, static (_, count) => count + 1) <= Most)
                    await next(connection);
            }
            finally
            {
                if (connections.AddOrUpdate(address, 0, static (_, count) => count - 1) == 0)
                    connections.TryRemove(new(address, 0));
            }
        };
}
