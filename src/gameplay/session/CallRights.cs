using System.Collections.Frozen;
using System.Reflection;

namespace Orrery.Gameplay;

/// <summary>Who may make a call in a match. What happens in a battle on one machine alone is that machine's own business.</summary>
public enum CallRight
{
    /// <summary>It does not come from outside, or not any more.</summary>
    Nobody,

    /// <summary>For trying things out: in a match it would decide who wins.</summary>
    LocalBattle,

    Server,

    /// <summary>Who plays, and for himself alone.</summary>
    Player,

    /// <summary>The same, and the others for somebody of whom the server has said that he is gone.</summary>
    PlayerOrHeirs,

    /// <summary>Who plays, with what belongs to him.</summary>
    Owner,
}

/// <summary>All calls that a battle knows. One that is missing here is refused, by the players' games and by the referee alike.</summary>
public static class CallRights
{
    static readonly FrozenDictionary<string, CallRight> table = new Dictionary<string, CallRight>
    {
        // Clocks, hashes, and commands that came too late.
        ["NetworkModuleBase.Ping_RPC"] = CallRight.Player,
        ["NetworkModuleBase.Sync_RPC"] = CallRight.Player,
        ["NetworkModuleBase.CancelEvent_RPC"] = CallRight.Server,
        ["NetworkModule.OnP2PConnectionRoutineFinishedNotification"] = CallRight.Player,
        // Who plays, and with what. Each game lets the players in by itself.
        ["PlayersFeature.CreatePlayer_RPC"] = CallRight.Nobody,
        ["PlayersFeature.ChangeDeck_RPC"] = CallRight.LocalBattle,
        ["PlayersFeature.DeletePlayer_RPC"] = CallRight.PlayerOrHeirs,
        ["PlayersFeature.SelectElixir_RPC"] = CallRight.Player,
        ["BotsFeature.Win_RPC"] = CallRight.LocalBattle,
        ["BotsFeature.Loose_RPC"] = CallRight.LocalBattle,
        // Commands.
        ["InputFeature.CreateOrder_RPC"] = CallRight.Owner,
        ["InputFeature.CreateUnit_RPC"] = CallRight.Owner,
        ["InputFeature.UpgradeBuilding_RPC"] = CallRight.Owner,
        ["InputFeature.SelectUnits_RPC"] = CallRight.Owner,
        ["InputFeature.Select_RPC"] = CallRight.Owner,
        ["InputFeature.MoveAllUnits_RPC"] = CallRight.Owner,
        ["InputFeature.MoveUnitEnd_RPC"] = CallRight.Owner,
        ["InputFeature.LocalPlayerAction_RPC"] = CallRight.Owner,
        ["InputFeature.InterfaceUsed_RPC"] = CallRight.Owner,
        ["InputFeature.ReceiveBatch_RPC"] = CallRight.Nobody,
        // Pointers of every kind, for maps that ask for them.
        ["PointerInputFeature.RPC"] = CallRight.Owner,
    }.ToFrozenDictionary();

    /// <summary>Null for a call that the table lacks.</summary>
    public static CallRight? Find(MethodInfo handler) => table.TryGetValue($"{handler.DeclaringType!.Name}.{handler.Name}", out var right) ? right : null;
}
