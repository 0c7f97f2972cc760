using System.Net;
using Backend.Services;
using Cindermoor.Interop;
using Grpc.Core;

namespace Backend.Operators;

/// <summary>
/// A time in which nobody comes in. Who is there hears of it as soon as it is announced, and again when it begins: then games
/// leave, but for running matches, which are finished first.
/// </summary>
internal sealed class Maintenance(PushStreams streams, TimeProvider clock) : IDisposable
{
    readonly Lock gate = new();
    MaintenanceChange? announced;
    ITimer? begin;

    /// <summary>What is going on now, or null.</summary>
    public MaintenanceChange? Current => Announced is { } change && change.StartTime.ToDateTimeOffset() <= clock.GetUtcNow() ? change : null;

    /// <summary>What is going on or still to come, or null.</summary>
    public MaintenanceChange? Announced
    {
        get
        {
            lock (gate)
                return announced is { } change && clock.GetUtcNow() < change.StartTime.ToDateTimeOffset() + change.Duration.ToTimeSpan() ? change : null;
        }
    }

    /// <summary>Whoever runs the server may try it out meanwhile, on its own machine.</summary>
    /// <exception cref="RpcException">The caller has to wait.</exception>
    public void CheckEntry(HttpContext http)
    {
        if (Current is { } rest && http.Connection.RemoteIpAddress is { } from && !IPAddress.IsLoopback(from))
            throw new RpcException(new Status(StatusCode.Unavailable, $"The server rests until {rest.StartTime + rest.Duration}."));
    }

    /// <param name="change">One that is no maintenance calls off what was announced.</param>
    public void Announce(MaintenanceChange change)
    {
        lock (gate)
        {
            begin?.Dispose();
            (announced, begin) = (null, null);
            if (change.IsMaintenance)
            {
                announced = change;
                var wait = change.StartTime.ToDateTimeOffset() - clock.GetUtcNow();
                if (wait > TimeSpan.Zero)
                    begin = clock.CreateTimer(_ => streams.Send(new SystemEvent { MaintenanceChange = change }), null, wait, Timeout.InfiniteTimeSpan);
            }
        }
        streams.Send(new SystemEvent { MaintenanceChange = change });
    }

    public void Dispose()
    {
        lock (gate)
            begin?.Dispose();
    }
}
