namespace Orrery.Gameplay;

// Inside the namespace, so that Dictionary is the one in the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>
/// Players remember other players' buildings as they last saw them. For each of these buildings, a player has a copy, which is shown while the place isn't
/// visible.
/// </summary>
public sealed class ShadowBuildingsFeature : Feature
{
    protected override void OnConstruct()
    {
        AddSystem<CreateBuildingsSystem>();
        AddSystem<AddViewsSystem>();
    }

    /// <summary>Updates the copy to the building's current state, or removes it if the building no longer exists.</summary>
    public static void ApplyShadowCopy(in Entity shadow, in Entity source, in Entity player)
    {
        if (!source.IsAlive())
        {
            EntityUtils.Destroy(in shadow);
            return;
        }
        shadow.SetPosition(source.GetPosition());
        Copy<Rotation>(in shadow, in source);
        Copy<Owner>(in shadow, in source);
        Copy<UnitRadius>(in shadow, in source);
        Copy<UnitDamagable>(in shadow, in source);
        Copy<UnitTypeComponent>(in shadow, in source);
        Copy<UnitMovementLayer>(in shadow, in source);
        Copy<UnitViewSourceSkin>(in shadow, in source);
        shadow.Set(
            new IsShadowCopy
            {
                entity = source,
                player = player,
                tessformSourceId = source.Read<ViewComponent>().viewInfo.tessformSourceId,
            }
        );
    }

    static void Copy<T>(in Entity shadow, in Entity source)
        where T : struct, IStructComponent
    {
        if (source.Has<T>())
            shadow.Set(source.Read<T>());
        else
            shadow.Remove<T>();
    }
}

/// <summary>Creates a player's copy of each building that they see for the first time, and of those that are part of the map.</summary>
public sealed class CreateBuildingsSystem : SystemBase, ISystemFilter
{
    FogOfWarFeature fog = null!;
    PlayersFeature players = null!;

    public override void OnConstruct()
    {
        fog = GetFeature<FogOfWarFeature>();
        players = GetFeature<PlayersFeature>();
    }

    public Filter CreateFilter() =>
        Filter.Create("Filter-CreateBuildingsSystem").With<ViewComponent>().With<Owner>().With<IsBuilding>().Without<IsShadowCopy>().Push();

    public void AdvanceTick(in Entity building, in float deltaTime)
    {
        ref var memory = ref world.currentState!.allocator;
        if (!building.Has<ShadowCopyData>())
            building.Set(new ShadowCopyData { dictionary = new Dictionary<Entity, Entity>(ref memory, players.allPlayers.Count) });
        foreach (var player in players.allPlayers)
        {
            if (player == building.Read<Owner>().player || !(building.Has<IsInitialUnit>() || fog.IsPointVisibleToPlayer(building.GetPosition(), in player)))
                continue;
            if (building.Read<ShadowCopyData>().dictionary.TryGetValue(in memory, player, out var known) && known.IsAlive())
                continue;
            var shadow = world.AddEntity("ShadowCopy");
            ShadowBuildingsFeature.ApplyShadowCopy(in shadow, in building, in player);
            building.Get<ShadowCopyData>().dictionary.GetValue(ref memory, player) = shadow;
        }
    }
}

/// <summary>Shows a copy while the fog hides its place. When the player sees the place, updates the copy and hides it.</summary>
public sealed class AddViewsSystem : SystemBase, ISystemFilter
{
    FogOfWarFeature fog = null!;

    public override void OnConstruct() => fog = GetFeature<FogOfWarFeature>();

    public Filter CreateFilter() => Filter.Create("Filter-AddViewsSystem").With<IsShadowCopy>().WithinTicks(2).Push();

    public void AdvanceTick(in Entity shadow, in float deltaTime)
    {
        var memory = shadow.Read<IsShadowCopy>();
        if (fog.IsPointVisibleToPlayer(shadow.GetPosition(), in memory.player))
        {
            ShadowBuildingsFeature.ApplyShadowCopy(in shadow, in memory.entity, in memory.player);
            shadow.DestroyAllViews();
        }
        else if (!shadow.Has<ViewComponent>())
        {
            shadow.InstantiateView(memory.tessformSourceId);
        }
    }
}
