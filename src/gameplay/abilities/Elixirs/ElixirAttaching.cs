using Loam.ECS;

namespace Orrery.Gameplay;

public sealed class AttachElixirsToPlayersSystem : SystemBase, IAdvanceTick
{
    Filter players;

    public override void OnConstruct() => players = Filter.Create("Filter-AttachElixirsToPlayersSystem").With<PlayerGotElixir>().Push();

    public void AdvanceTick(in float deltaTime)
    {
        var feature = GetFeature<ElixirsFeature>();
        foreach (var player in players)
        {
            int id = player.Read<PlayerGotElixir>().elixir;
            if (BattleHost.current?.type is not (BattleType.Matchmaking or BattleType.Replay))
                id = ElixirUtils.BuildBattleElixir((int)GetFeature<PlayersFeature>().GetPlayerByPlayerEntity(in player), id);
            if (id >= 1)
                feature.CreateAndAttachElixirEntity(id, in player);
            feature.NotifyPlayerAttachedElixir(in player, id);
        }
    }
}

/// <summary>Lets an elixir act on those who stood on the map before its player had chosen.</summary>
public sealed class NotifyPrespawnedUnitsSystem : SystemBase, IAdvanceTick
{
    Filter players,
        units;

    public override void OnConstruct()
    {
        players = Filter.Create("Filter-NotifyPrespawnedUnitsSystem-Players").With<PlayerGotElixir>().Push();
        units = Filter.Create("Filter-NotifyPrespawnedUnitsSystem-AllUnits").With<IsInitialUnit>().Push();
    }

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var player in players)
        foreach (var unit in units)
            if (UnitUtils.GetOwner(in unit) == player)
                unit.Set(new IsPrespawnedUnit(), ComponentLifetime.NotifyAllSystems);
    }
}
