using System.Globalization;
using System.Text.RegularExpressions;

namespace Orrery.Gameplay;

/// <summary>Ids of triggers, folders and locations. They consist of a number that is unique within the map, and the map's own id.</summary>
public static partial class ConditionExt
{
    public static ulong SetLocalId(uint localId, uint staticId) => (ulong)localId << 32 | staticId;

    public static uint GetLocalId(ulong id) => (uint)(id >> 32);

    /// <summary>Colours the text between back quotes. The quotes are kept.</summary>
    public static string ColorTags(string text) => Quoted().Replace(text, "`<color=#3e9ac7>$1</color>`");

    [GeneratedRegex("`(.*?)`")]
    private static partial Regex Quoted();
}

public static partial class ConditionExt
{
    public static bool IsPlayer(Player player, PlayerMask mask) => (uint)player <= (uint)Player.Player8 && ((int)mask >> (int)player & 1) != 0;

    /// <summary>
    /// Returns one player. "Any" and "not the context player" take a random number from the world, so all peers must make the same calls. If the player
    /// doesn't exist, returns the context player.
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

    /// <summary>Returns all players that match the condition, for actions that affect each of them. Takes no random numbers.</summary>
    public static ChosenPlayers GetPlayers(in ConditionContext context, PlayerCondition condition) =>
        condition switch
        {
            PlayerCondition.Any => new ChosenPlayers(context.allPlayersData, Entity.Empty),
            PlayerCondition.NotContextPlayer => new ChosenPlayers(context.allPlayersData, context.contextPlayer),
            _ => new ChosenPlayers(null, GetPlayerCondition(in context, condition)),
        };

    /// <summary>Whether the owner matches the condition. Takes no random numbers.</summary>
    public static bool IsOwner(in ConditionContext context, in Entity owner, PlayerCondition condition) =>
        condition switch
        {
            PlayerCondition.Any => true,
            PlayerCondition.NotContextPlayer => owner != context.contextPlayer,
            _ => owner == GetPlayerCondition(in context, condition),
        };

    /// <summary>The names that the workshop displays.</summary>
    public static string[] GetPlayerConditionValues() =>
        ["Context Player", "Any", "Neutral", "Player1", "Player2", "Player3", "Player4", "Player5", "Player6", "Player7", "Player8", "Not Context Player"];
}

public static partial class ConditionExt
{
    static readonly string[] valueConditions = ["=", "!=", "<", ">", "<=", ">=", "At Least", "At Most"];

    /// <summary>The names that the workshop displays.</summary>
    public static string[] GetValueConditionValues() => [.. valueConditions];

    public static string GetValueConditionValue(ValueCondition condition) => valueConditions[(int)condition];

    public static string GetValueConditionValue(IntValue value) => $"{GetValueConditionValue(value.valueCondition)} {Number(value.value)}";

    internal static string Number(float value) => value.ToString(CultureInfo.InvariantCulture);

    internal static string Seconds(float seconds) => $"{Number(seconds)} seconds";

    /// <summary>Describes the delay until something happens.</summary>
    internal static string InSeconds(float seconds) => seconds > 0f ? $"in {Seconds(seconds)}" : "immediately";

    /// <summary>Describes a duration; 0 means forever.</summary>
    internal static string ForSeconds(float seconds) => seconds > 0f ? $"for {Seconds(seconds)}" : "forever";
}
