using Loam.ECS;

namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those of the state's memory.
using Loam.ECS.Collections.LowLevel;

public sealed class PlayerNeutralSetupSystem : SystemBase, ILoadableSystem
{
    public void Load(Action onComplete)
    {
        this.GetFeature<PlayersFeature>()!.InitializeNeutralPlayer();
        onComplete();
    }
}

/// <summary>What the network layer has to say, once a frame.</summary>
public sealed class PlayerNetworkMessagesSystem : SystemBase, IUpdate
{
    public void Update(in float deltaTime)
    {
        var players = this.GetFeature<PlayersFeature>()!;
        // First, since the players are created for the one that is active.
        if (world.GetMarker<NetworkSetActivePlayer>(out var active))
            players.SetActivePlayer(active.playerId, notify: false);
        if (world.GetMarker<NetworkPlayerConnectedTimeSynced>(out _))
            players.OnPlayerConnectedTimeSynced();
        if (world.GetMarker<NetworkPlayerDisconnected>(out var left))
            players.OnPlayerDisconnected(left.playerId);
        if (world.GetMarker<NetworkPlayerSelectedElixir>(out var choice))
            players.SelectElixir(choice.elixirId);
    }
}

/// <summary>Gives a new player its records, and its team to the units that it owns already.</summary>
public sealed class PlayerInitializationSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PlayerInitializationSystem").With<PlayerInitialization>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        var start = player.Read<PlayerInitialization>();
        player.Set(new PlayerId { id = start.playerId });
        player.Set(new Team { id = start.teamId });
        foreach (var owned in this.GetFeature<UnitsFeature>()!.all)
            if (UnitUtils.GetOwner(in owned) == player)
                UnitUtils.SetTeam(in owned, start.teamId);
        ref var memory = ref world.currentState!.allocator;
        player.Set(new CardsCount { unitsDeck = new Dictionary<int, int>(ref memory, 10) });
        player.Set(
            new PlayerStats
            {
                unitsCount = new Dictionary<int, int>(ref memory, 10),
                unitsCreated = new Dictionary<int, int>(ref memory, 20),
                unitsHeal = new Dictionary<PlayerStats.UnitsInteraction, int>(ref memory, 10),
                unitsDamage = new Dictionary<PlayerStats.UnitsInteraction, int>(ref memory, 20),
                kills = new List<PlayerStats.UnitsInteraction>(ref memory, 20),
                rebuilds = new List<PlayerStats.UnitsInteraction>(ref memory, 20),
                upgrades = new List<int>(ref memory, 20),
            }
        );
    }
}

/// <summary>Once the game has started, what the map has set aside for a player passes to it.</summary>
public sealed class PlayerApplyInitOwnerSystem : SystemBase, ISystemFilter
{
    Filter players,
        objects;

    public override void OnConstruct()
    {
        players = Filter.Create("Filter-PlayerApplyInitOwnerSystem-Players").With<IsPlayer>().Push();
        objects = Filter.Create("Filter-PlayerApplyInitOwnerSystem-InitOwner").With<InitOwner>().Push();
    }

    public Filter CreateFilter() => Filter.Create("Filter-PlayerApplyInitOwnerSystem").With<IsGameStarted>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        var units = this.GetFeature<UnitsFeature>()!;
        foreach (var player in players)
        {
            var slot = player.Read<PlayerData>().player;
            foreach (var thing in objects)
            {
                if (!thing.Has<InitOwner>())
                    continue;
                if (thing.Read<InitOwner>().player == slot)
                {
                    UnitUtils.SetOwner(in thing, in player, sendEvent: false);
                    thing.Remove<InitOwner>();
                }
                if (thing.Has<Position>())
                    FogOfWarUtils.RevealTemporarily(thing, player, units.spawnRevealRange, units.spawnRevealTime, isHealer: false);
            }
        }
    }
}

public sealed class PlayerSetActivePlayerSystem : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime) =>
        world.SetSharedData(new ActivePlayer { player = this.GetFeature<PlayersFeature>()!.GetActivePlayerEntity() });
}
