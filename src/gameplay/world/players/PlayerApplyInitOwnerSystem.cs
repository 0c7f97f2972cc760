namespace Orrery.Gameplay;

/// <summary>When the game has started, gives each player the units and zones that the map assigns to them.</summary>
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
        if (objects.Count == 0)
            return;
        foreach (var player in players)
            if (!player.Has<IsPlayerNeutral>())
                GiveTo(in player, player.Read<PlayerData>().player);
        GiveTo(this.GetFeature<PlayersFeature>()!.neutralPlayer, Player.Neutral);
    }

    void GiveTo(in Entity player, Player slot)
    {
        var units = this.GetFeature<UnitsFeature>()!;
        foreach (var entity in objects)
        {
            if (!entity.Has<InitOwner>() || entity.Read<InitOwner>().player != slot)
                continue;
            UnitUtils.SetOwner(in entity, in player, sendEvent: false);
            entity.Remove<InitOwner>();
            // Only revealed to their owner. Other players must explore the map to find them.
            if (slot != Player.Neutral && entity.Has<Position>())
                FogOfWarUtils.RevealTemporarily(entity, player, units.spawnRevealRange, units.spawnRevealTime, isHealer: false);
        }
    }
}
