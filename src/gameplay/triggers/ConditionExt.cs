using System.Globalization;
using System.Text.RegularExpressions;

namespace Orrery.Gameplay;

/// <summary>Ids of triggers, folders and locations: a number within the map, and the map's own behind it.</summary>
public static partial class ConditionExt
{
    public static ulong SetLocalId(uint localId, uint staticId) => (ulong)localId << 32 | staticId;

    public static uint GetLocalId(ulong id) => (uint)(id >> 32);

    /// <summary>Colours what stands between back quotes, which stay.</summary>
    public static string ColorTags(string text) => Quoted().Replace(text, "`<color=#3e9ac7>$1</color>`");

    [GeneratedRegex("`(.*?)`")]
    private static partial Regex Quoted();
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

public static partial class ConditionExt
{
    static readonly string[] valueConditions = ["=", "!=", "<", ">", "<=", ">=", "At Least", "At Most"];

    /// <summary>As the workshop lists them.</summary>
    public static string[] GetValueConditionValues() => [.. valueConditions];

    public static string GetValueConditionValue(ValueCondition condition) => valueConditions[(int)condition];

    public static string GetValueConditionValue(IntValue value) => $"{GetValueConditionValue(value.valueCondition)} {Number(value.value)}";

    internal static string Number(float value) => value.ToString(CultureInfo.InvariantCulture);

    internal static string Seconds(float seconds) => $"{Number(seconds)} seconds";

    /// <summary>After which time something happens.</summary>
    internal static string InSeconds(float seconds) => seconds > 0f ? $"in {Seconds(seconds)}" : "immediately";

    /// <summary>How long something lasts; 0 stands for ever.</summary>
    internal static string ForSeconds(float seconds) => seconds > 0f ? $"for {Seconds(seconds)}" : "forever";
}
