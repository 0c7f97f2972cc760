namespace Loam.ECS;

/// <summary>Lets agents plan their actions: they choose the cheapest sequence that leads to one of their goals.</summary>
public sealed class GOAPFeature : Feature
{
    /// <summary>Logs the actions of agents.</summary>
    public bool showDebug;

    protected override void OnConstruct()
    {
        AddModule<GOAPModule>();
        AddSystem<GOAPPlannerSystem>();
        AddSystem<GOAPAutoResolveSystem>();
    }
}
