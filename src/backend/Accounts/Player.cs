using Grpc.Core;

namespace Backend.Accounts;

/// <summary>One player's state in memory, and the only way to change it.</summary>
/// <param name="changed">Gets the state before each change, while no other change can come between.</param>
internal sealed class Player(long id, PlayerState state, AccountStore store, Action<Player, PlayerState> changed)
{
    readonly Lock gate = new();
    volatile PlayerState state = state;

    CancellationTokenSource session = new();

    public long Id { get; } = id;

    /// <summary>Cancelled when this player's session ends: he has logged in elsewhere, or was deleted.</summary>
    public CancellationToken SessionEnd => Volatile.Read(ref session).Token;

    /// <summary>The state as it was last stored. It never changes; a change puts another one in its place.</summary>
    public PlayerState State => state;

    public void EndSession() => Interlocked.Exchange(ref session, new CancellationTokenSource()).Cancel();

    /// <summary>
    /// Works on a copy, stores it and only then makes it the state. Whatever fails on the way leaves everything as it was.
    /// </summary>
    public T Change<T>(Func<PlayerState, T> operation)
    {
        lock (gate)
        {
            var before = state;
            var after = before.Clone();
            var result = operation(after);
            if (after.Equals(before))
                return result;
            if (!store.TrySavePlayer(Id, after))
                throw new RpcException(new Status(StatusCode.AlreadyExists, "The name is taken."));
            state = after;
            changed(this, before);
            return result;
        }
    }
}
