namespace Orrery.Views;

/// <summary>The mark of a command: only whoever gave it sees it.</summary>
public sealed class CommandView : ScenescriptView
{
    readonly List<Renderer> renderers = [];

    public override void ApplyState(float deltaTime, bool immediately)
    {
        transform.position = entity.GetPosition();
        transform.rotation = entity.GetRotation();
    }

    protected override void DoValidate()
    {
        base.DoValidate();
        prop.CollectInChildren(renderers);
    }

    protected override void OnUpdate(float deltaTime) =>
        SetRenderersActive(UnitUtils.GetOwner(entity) == world.GetFeature<PlayersFeature>()!.GetActivePlayerEntity());

    void SetRenderersActive(bool active)
    {
        foreach (var renderer in renderers)
            renderer.enabled = active;
    }
}
