namespace Orrery.Gameplay;

/// <summary>Increases the sight range of units to a minimum.</summary>
public struct ElixirActionRaiseSightRange : IStructComponent
{
    /// <summary>The minimum, in world units.</summary>
    public float atLeast;
}

public sealed class ElixirRaiseSightRangeSystem : ElixirTickSystem<ElixirActionRaiseSightRange>
{
    protected override void Apply(in Entity trigger, in ElixirActionRaiseSightRange action)
    {
        ref float range = ref trigger.Get<FogOfWarRange>().value;
        range = math.max(range, action.atLeast);
    }
}
