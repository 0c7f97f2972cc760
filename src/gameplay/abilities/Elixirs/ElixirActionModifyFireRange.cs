namespace Orrery.Gameplay;

public struct ElixirActionModifyFireRange : IStructComponent
{
    public float fireRangeMultiplier;
}

public sealed class ElixirModifyFireRangeSystem : ElixirTickSystem<ElixirActionModifyFireRange>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyFireRange action) =>
        AttackUnitUtils.MultiplyReach(in trigger, action.fireRangeMultiplier);
}
