namespace Orrery.Gameplay;

/// <summary>A skill that shows an effect on the units that it affects.</summary>
public abstract class SkillEffectFeature : PausingFeature, ILoadableFeature
{
    public AssetRef<Tessform> effectViewResource;

    public ViewId effectViewId { get; private set; }

    protected override void OnDeconstruct() => effectViewResource.Unload(this);

    public async Task Load() => effectViewId = await world.LoadViewSource(effectViewResource, this);

    /// <summary>Shows the effect for so many seconds from now on; one that is shown already stays.</summary>
    public static void Show<TEffect>(in Entity unit, float seconds, ViewId view, quaternion? towards = null)
        where TEffect : struct, ISkillEffect
    {
        if (view == ViewId.Zero || !unit.IsAlive())
            return;
        var running = unit.Read<TEffect>().effect;
        if (running.IsAlive())
        {
            running.Set(new DestroyByTime { time = seconds });
            return;
        }
        var effect = EffectUtils.Spawn(in unit, seconds, view);
        UnitUtils.SetOwner(in effect, UnitUtils.GetOwner(in unit), sendEvent: false);
        if (towards is { } rotation)
            effect.SetRotation(rotation);
        unit.Set(new TEffect { effect = effect });
    }
}
