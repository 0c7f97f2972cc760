namespace Orrery.Gameplay;

/// <summary>Starts the game when the map has been created, and restarts it when a map trigger requests this.</summary>
public sealed class StartUpFeature : Feature
{
    public GlobalEvent? onGameStarted;

    protected override void OnConstruct()
    {
        AddSystem<StartUpSystem>();
        AddSystem<RestartBattleSystem>();
    }
}

public sealed class StartUpSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-StartUpSystem").With<MapInitializationComplete>().Push();

    public void AdvanceTick(in Entity map, in float deltaTime)
    {
        world.GetState<OrreryState>().gameIsStarted = true;
        world.AddNextTickNotification(world.sharedEntity, new IsGameStarted());
        this.GetFeature<StartUpFeature>()!.onGameStarted?.Execute();
    }
}

public sealed class RestartBattleSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-RestartBattleSystem").With<RestartBattle>().Push();

    public void AdvanceTick(in Entity request, in float deltaTime)
    {
        var wanted = request.Read<RestartBattle>();
        request.Destroy();
        BattleHost.current?.Restart(wanted.mapId, wanted.customMap.ToString());
    }
}
