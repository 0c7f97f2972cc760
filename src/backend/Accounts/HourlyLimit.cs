namespace Backend.Accounts;

/// <summary>Limits how often each player can do something within an hour.</summary>
internal sealed class HourlyLimit(int maxPerPlayer, TimeProvider clock)
{
    readonly Lock gate = new();
    readonly Dictionary<long, int> countByPlayer = [];
    long hourStart = clock.GetTimestamp();

    /// <returns>False when the player has reached the limit.</returns>
    public bool TryAdd(long player)
    {
        lock (gate)
        {
            if (clock.GetElapsedTime(hourStart) >= TimeSpan.FromHours(1))
            {
                countByPlayer.Clear();
                hourStart = clock.GetTimestamp();
            }
            int count = countByPlayer.GetValueOrDefault(player);
            countByPlayer[player] = Math.Min(count + 1, maxPerPlayer);
            return count < maxPerPlayer;
        }
    }
}
