namespace Orrery.Gameplay;

public struct ElixirActionModifyZoneCatchTime : IStructComponent
{
    public float catchTimeMultiplier;
}

public sealed class ElixirModifyZoneCatchTimeSystem : ElixirTickSystem<ElixirActionModifyZoneCatchTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyZoneCatchTime action)
    {
        float known = trigger.Has<ZoneCatchTimeModifier>() ? trigger.Read<ZoneCatchTimeModifier>().timeMultiplier : 1f;
        trigger.Set(new ZoneCatchTimeModifier { timeMultiplier = known * action.catchTimeMultiplier });
    }
}
