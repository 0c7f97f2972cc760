using System.Net;
using System.Net.Sockets;

namespace Backend.Accounts;

/// <summary>
/// So many new accounts an hour may come from one address. A home has one for all who live there, and with it a whole range of
/// those of the newer kind. Games on the server's own machine aren't counted.
/// </summary>
internal sealed class NewcomerLimit(LocalBackendOptions options, TimeProvider clock, ILogger<NewcomerLimit> log)
{
    const int BytesOfHome = 8;

    readonly Lock gate = new();
    readonly Dictionary<IPAddress, int> newcomers = [];
    DateTimeOffset end;

    /// <returns>False when the newcomer has to wait.</returns>
    public bool TryAdd(IPAddress? from)
    {
        if (from is null || IPAddress.IsLoopback(from) || options.NewPlayersPerHour == 0)
            return true;
        var home = HomeOf(from);
        lock (gate)
        {
            var now = clock.GetUtcNow();
            if (now >= end)
            {
                newcomers.Clear();
                end = now + TimeSpan.FromHours(1);
            }
            int count = newcomers.GetValueOrDefault(home);
            if (count > options.NewPlayersPerHour)
                return false;
            newcomers[home] = count + 1;
            if (count < options.NewPlayersPerHour)
                return true;
        }
        log.LogWarning("{Count} new players have come from {Address} within an hour. More have to wait.", options.NewPlayersPerHour, home);
        return false;
    }

    static IPAddress HomeOf(IPAddress address)
    {
        if (address.AddressFamily != AddressFamily.InterNetworkV6)
            return address;
        byte[] bytes = address.GetAddressBytes();
        bytes.AsSpan(BytesOfHome).Clear();
        return new IPAddress(bytes);
    }
}
