namespace Orrery.Views;

/// <summary>Says for whose things a part of a view is meant.</summary>
public struct PlayerFilter
{
    public Player player;

    /// <summary>Asks who the owner is to the viewer, not which player it is. Of the neutral player's things it always asks the latter.</summary>
    public bool checkAlly;

    public PlayerAuth playerAlly;

    public readonly bool CheckPlayer(Player owner, bool isAlly)
    {
        if (!checkAlly || owner == Player.Neutral || player == Player.Neutral)
            return owner == player;
        return playerAlly == PlayerAuth.Ally ? isAlly : playerAlly == PlayerAuth.Enemy && !isAlly;
    }
}
