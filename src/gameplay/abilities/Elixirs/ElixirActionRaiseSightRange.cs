namespace Orrery.Gameplay;

/// <summary>Raises the sight range of units that see less far.</summary>
public struct ElixirActionRaiseSightRange : IStructComponent
{
    /// <summary>World units.</summary>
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
