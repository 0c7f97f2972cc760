using Loam.ECS;

namespace Orrery.Gameplay;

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
