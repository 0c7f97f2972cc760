using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Players as a trigger names them.</summary>
public enum PlayerCondition
{
    ContextPlayer,
    Any,
    Neutral,
    Player1,
    Player2,
    Player3,
    Player4,
    Player5,
    Player6,
    Player7,
    Player8,
    NotContextPlayer,
}

public static class PlayerExt
{
    /// <summary>Where the player's records lie in the states of the triggers; 0 for nobody.</summary>
    public static int GetIndex(in Entity player) => player.IsEmpty() ? 0 : player.Read<PlayerId>().id + 1;
}

public static partial class ConditionExt
{
    public static bool IsPlayer(Player player, PlayerMask mask) => (uint)player <= (uint)Player.Player8 && ((int)mask >> (int)player & 1) != 0;

    /// <summary>
    /// One player. "Any" and "not the context player" draw from the world's random numbers, which all peers must do alike.
    /// Who isn't there is replaced by the context player.
    /// </summary>
    public static Entity GetPlayerCondition(in ConditionContext context, PlayerCondition condition)
    {
        var players = context.allPlayersData;
        switch (condition)
        {
            case PlayerCondition.Neutral:
                return context.neutralPlayer;
            case PlayerCondition.Any:
                int drawn = Worlds.current.GetRandomRange(0, players.Count);
                return drawn < players.Count ? players[drawn].playerEntity : context.contextPlayer;
            case PlayerCondition.NotContextPlayer:
                int left = Worlds.current.GetRandomRange(0, math.max(0, players.Count - 1));
                foreach (var other in players)
                    if (other.playerEntity != context.contextPlayer && left-- == 0)
                        return other.playerEntity;
                return context.contextPlayer;
            case >= PlayerCondition.Player1 and <= PlayerCondition.Player8:
                foreach (var one in players)
                    if ((int)one.playerData.player == (int)condition - 2)
                        return one.playerEntity;
                return context.contextPlayer;
            default:
                return context.contextPlayer;
        }
    }

    /// <summary>All players whom the condition means, for those kinds that act on each of them. Draws nothing.</summary>
    public static ChosenPlayers GetPlayers(in ConditionContext context, PlayerCondition condition) =>
        condition switch
        {
            PlayerCondition.Any => new ChosenPlayers(context.allPlayersData, Entity.Empty),
            PlayerCondition.NotContextPlayer => new ChosenPlayers(context.allPlayersData, context.contextPlayer),
            _ => new ChosenPlayers(null, GetPlayerCondition(in context, condition)),
        };

    /// <summary>Whether the condition means the owner of something. Draws nothing.</summary>
    public static bool IsOwner(in ConditionContext context, in Entity owner, PlayerCondition condition) =>
        condition switch
        {
            PlayerCondition.Any => true,
            PlayerCondition.NotContextPlayer => owner != context.contextPlayer,
            _ => owner == GetPlayerCondition(in context, condition),
        };

    /// <summary>As the workshop lists them.</summary>
    public static string[] GetPlayerConditionValues() =>
        ["Context Player", "Any", "Neutral", "Player1", "Player2", "Player3", "Player4", "Player5", "Player6", "Player7", "Player8", "Not Context Player"];
}

/// <summary>Walks either one player, or all of a list but one.</summary>
public struct ChosenPlayers(List<PlayerExtractedData>? all, Entity one)
{
    int index = -1;

    public readonly ChosenPlayers GetEnumerator() => this;

    public readonly Entity Current => all == null ? one : all[index].playerEntity;

    public bool MoveNext()
    {
        index++;
        if (all == null)
            return index == 0;
        if (index < all.Count && all[index].playerEntity == one)
            index++;
        return index < all.Count;
    }
}
