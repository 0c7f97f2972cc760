using System.Net;
using Backend.Accounts;
using Microsoft.AspNetCore.Connections;

namespace Backend.Hosting;

/// <summary>
/// So many connections may come from one address of another machine. Without it, one could take all the places. A class may sit behind
/// one address, and its old connections live on for a while when the router has started anew: whoever has logged in has room of his own.
/// </summary>
internal sealed class NeighbourLimit
{
    // A third of the server's places.
    const int Most = 1000,
        MostOfStrangers = 200;

    readonly Lock gate = new();
    readonly Dictionary<IPAddress, (int All, int Strangers)> connections = [];

    public ConnectionDelegate Guard(ConnectionDelegate next) =>
        async connection =>
        {
            if ((connection.RemoteEndPoint as IPEndPoint)?.Address is not { } address || IPAddress.IsLoopback(address))
            {
                await next(connection);
                return;
            }
            using var neighbour = new Neighbour(this, address);
            connection.Features.Set(neighbour);
            if (neighbour.HasRoom)
                await next(connection);
        };

    bool Add(IPAddress address, int all, int strangers)
    {
        lock (gate)
        {
            var before = connections.GetValueOrDefault(address);
            var now = connections[address] = (before.All + all, before.Strangers + strangers);
            if (now.All == 0)
                connections.Remove(address);
            return now.All <= Most && now.Strangers <= MostOfStrangers;
        }
    }

    /// <summary>One connection, a feature of its calls.</summary>
    internal sealed class Neighbour(NeighbourLimit limit, IPAddress address) : IDisposable
    {
        readonly Lock gate = new();
        CallPace? owner;
        bool isClosed;

        public bool HasRoom { get; } = limit.Add(address, 1, 1);

        /// <summary>He has shown who he is.</summary>
        public void Know(Player player)
        {
            lock (gate)
            {
                if (isClosed || owner is not null || !player.Pace.TryOpenConnection())
                    return;
                owner = player.Pace;
                limit.Add(address, 0, -1);
            }
        }

        public void Dispose()
        {
            lock (gate)
            {
                isClosed = true;
                limit.Add(address, -1, owner is null ? -1 : 0);
                owner?.CloseConnection();
            }
        }
    }
}
