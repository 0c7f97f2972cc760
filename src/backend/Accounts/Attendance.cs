namespace Backend.Accounts;

/// <summary>Who is here. A player may have several lines open, from a session that is just ending.</summary>
internal sealed class Attendance(ILogger<Attendance> log)
{
    readonly Lock gate = new();
    readonly Dictionary<Player, int> lines = [];

    public void Enter(Player player)
    {
        lock (gate)
        {
            int known = lines.GetValueOrDefault(player);
            lines[player] = known + 1;
            if (known == 0)
                log.LogInformation("{Player} is here. Online: {Count}", player, lines.Count);
        }
    }

    public void Leave(Player player)
    {
        lock (gate)
        {
            if (--lines[player] > 0)
                return;
            lines.Remove(player);
            log.LogInformation("{Player} has left. Online: {Count}", player, lines.Count);
        }
    }

    public bool IsHere(long player)
    {
        lock (gate)
            return lines.Keys.Any(one => one.Id == player);
    }

    public List<Player> FindOthers(Player player)
    {
        lock (gate)
            return [.. lines.Keys.Where(other => other != player)];
    }
}
