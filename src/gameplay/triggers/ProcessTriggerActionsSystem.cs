namespace Orrery.Gameplay;

/// <summary>Continues actions whose delay has ended.</summary>
public sealed class ProcessTriggerActionsSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-ProcessTriggerActionsSystem").With<TriggerAction>().Push();

    public void AdvanceTick(in Entity waiting, in float deltaTime)
    {
        ref var action = ref waiting.Get<TriggerAction>();
        action.delay -= deltaTime;
        var feature = GetFeature<MapTriggersFeature>();
        if (action.delay > 0f || feature.isOverworked)
            return;
        feature.CallTriggerActions(action);
        waiting.Destroy();
    }
}
