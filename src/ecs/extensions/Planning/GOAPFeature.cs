namespace Loam.ECS;

/// <summary>Lets agents find out by themselves what to do: the cheapest chain of actions that ends in something they want.</summary>
public sealed class GOAPFeature : Feature
{
    /// <summary>Writes into the log what agents do.</summary>
    public bool showDebug;

    protected override void OnConstruct()
    {
        AddModule<GOAPModule>();
        AddSystem<GOAPPlannerSystem>();
        AddSystem<GOAPAutoResolveSystem>();
    }
}
