using System.Net;
using System.Net.Sockets;

namespace Backend.Accounts;

/// <summary>
/// So many new accounts an hour may come from one address and be gone again without a victory. Whoever is still here, or has won, is a
/// guest: a class may sit behind one address, as all do who live in one home, and there with a whole range of those of the newer kind.
/// Games on the server's own machine aren't counted.
/// </summary>
internal sealed class NewcomerLimit(LocalBackendOptions options, Attendance attendance, TimeProvider clock, ILogger<NewcomerLimit> log)
{
    const int BytesOfHome = 8;

    /// <summary>So many times as many may come with all guests.</summary>
    const int Guests = 5;

    readonly Lock gate = new();
    readonly Dictionary<IPAddress, List<Newcomer>> homes = [];
    readonly HashSet<IPAddress> told = [];

    // Time that has passed: whoever sets the clock back would keep everybody out until then.
    long begin = clock.GetTimestamp();

    /// <returns>Null when the newcomer has to wait. Else it wants to know who he is, or that nothing has come of it.</returns>
    public Newcomer? TryAdd(IPAddress? from)
    {
        var newcomer = new Newcomer();
        if (from is null || IPAddress.IsLoopback(from) || options.NewPlayersPerHour == 0)
            return newcomer;
        var home = HomeOf(from);
        lock (gate)
        {
            if (clock.GetElapsedTime(begin) >= TimeSpan.FromHours(1))
            {
                homes.Clear();
                told.Clear();
                begin = clock.GetTimestamp();
            }
            if (!homes.TryGetValue(home, out var all))
                homes.Add(home, all = []);
            if (
                all.Count < (long)options.NewPlayersPerHour * Guests
                && all.Count(one => !one.HasWon && !attendance.IsHere(one.Player)) < options.NewPlayersPerHour
            )
            {
                all.Add(newcomer);
                return newcomer;
            }
            if (!told.Add(home))
                return null;
        }
        log.LogWarning("{Count} new players have come from {Address} within an hour. More have to wait.", options.NewPlayersPerHour, home);
        return null;
    }

    /// <summary>There is no account for him.</summary>
    public void Forget(Newcomer newcomer)
    {
        lock (gate)
            foreach (var all in homes.Values)
                all.Remove(newcomer);
    }

    /// <summary>A player has changed. His first victory takes somebody's time, and a referee has seen it.</summary>
    public void Follow(Player player, PlayerState before)
    {
        if (before.Profile.Statistics.WinCount > 0 || player.State.Profile.Statistics.WinCount == 0)
            return;
        lock (gate)
            foreach (var newcomer in homes.Values.SelectMany(static all => all).Where(one => one.Player == player.Id))
                newcomer.HasWon = true;
    }

    static IPAddress HomeOf(IPAddress address)
    {
        if (address.AddressFamily != AddressFamily.InterNetworkV6)
            return address;
        byte[] bytes = address.GetAddressBytes();
        bytes.AsSpan(BytesOfHome).Clear();
        return new IPAddress(bytes);
    }

    internal sealed class Newcomer
    {
        /// <summary>0 until he has an account.</summary>
        public long Player { get; set; }

        public bool HasWon { get; set; }
    }
}
