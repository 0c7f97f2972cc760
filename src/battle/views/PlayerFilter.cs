namespace Orrery.Views;

/// <summary>Selects the owners for whose entities a part of a view is used.</summary>
public struct PlayerFilter
{
    public Player player;

    /// <summary>Checks whether the owner is an ally of the viewer, not which player it is. For the neutral player it always checks the latter.</summary>
    public bool checkAlly;

    public PlayerAuth playerAlly;

    public readonly bool CheckPlayer(Player owner, bool isAlly)
    {
        if (!checkAlly || owner == Player.Neutral || player == Player.Neutral)
            return owner == player;
        return playerAlly == PlayerAuth.Ally ? isAlly : playerAlly == PlayerAuth.Enemy && !isAlly;
    }
}
