using Grpc.Core;

namespace Backend.Accounts;

/// <summary>One player's state in memory, and the only way to change it.</summary>
/// <param name="changed">Gets the state before each change, while no other change can come between.</param>
internal sealed class Player(long id, PlayerState state, AccountStore store, Action<Player, PlayerState> changed)
{
    readonly Lock gate = new();
    readonly AccountStore store = store;
    readonly Action<Player, PlayerState> changed = changed;
    volatile PlayerState state = state;

    CancellationTokenSource session = new();

    public long Id { get; } = id;

    public CallPace Pace { get; } = new();

    /// <summary>Cancelled when this player's session ends: he has logged in elsewhere, or was deleted.</summary>
    public CancellationToken SessionEnd => Volatile.Read(ref session).Token;

    /// <summary>The state as it was last stored. It never changes; a change puts another one in its place.</summary>
    public PlayerState State => state;

    /// <summary>For the log.</summary>
    public override string ToString() => $"{State.Profile.Base.Name} ({Id})";

    public void EndSession() => Interlocked.Exchange(ref session, new CancellationTokenSource()).Cancel();

    /// <summary>
    /// Works on a copy, stores it and only then makes it the state. Whatever fails on the way leaves everything as it was.
    /// </summary>
    public T Change<T>(Func<PlayerState, T> operation) => ChangeAll([this], states => operation(states[0]));

    /// <summary>Changes several players together, or none of them.</summary>
    public static T ChangeAll<T>(IReadOnlyList<Player> players, Func<IReadOnlyList<PlayerState>, T> operation)
    {
        // In one order everywhere, or two such changes could wait for each other.
        var locked = players.OrderBy(player => player.Id).ToList();
        locked.ForEach(player => player.gate.Enter());
        try
        {
            var before = players.Select(player => player.state).ToList();
            var after = before.ConvertAll(state => state.Clone());
            var result = operation(after);
            var changes = players
                .Select((player, i) => (Player: player, Before: before[i], After: after[i]))
                .Where(change => !change.After.Equals(change.Before))
                .ToList();
            if (changes.Count == 0)
                return result;
            if (!players[0].store.TrySavePlayers(changes.ConvertAll(change => (change.Player.Id, change.After))))
                throw new RpcException(new Status(StatusCode.AlreadyExists, "The name is taken."));
            foreach (var change in changes)
                change.Player.state = change.After;
            foreach (var change in changes)
                change.Player.changed(change.Player, change.Before);
            return result;
        }
        finally
        {
            locked.ForEach(player => player.gate.Exit());
        }
    }
}
