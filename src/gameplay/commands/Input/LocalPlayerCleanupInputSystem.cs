namespace Orrery.Gameplay;

/// <summary>Removes the pointer's action after one tick.</summary>
public sealed class LocalPlayerCleanupInputSystem : SystemBase, IAdvanceTickPost
{
    Filter actors;

    public override void OnConstruct() => actors = Filter.Create("Filter-LocalPlayerCleanupInputSystem").With<LocalPlayerInputAction>().Push();

    public void AdvanceTickPost(in float deltaTime)
    {
        foreach (var actor in actors)
            actor.Remove<LocalPlayerInputAction>();
    }
}
