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
