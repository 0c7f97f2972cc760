namespace Orrery.Gameplay;

public struct ElixirActionModifyTriggerEntityDamage : IStructComponent
{
    public float damageMultiplier;
}

public sealed class ElixirModifyTriggerEntityDamageSystem : ElixirHitSystem<ElixirActionModifyTriggerEntityDamage>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyTriggerEntityDamage action) => Multiply(in trigger, action.damageMultiplier);
}
