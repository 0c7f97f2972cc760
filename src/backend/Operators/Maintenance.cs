using Backend.Services;
using Cindermoor.Interop;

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
