namespace Orrery.Gameplay;

/// <summary>Applies an action before the tick's hits do damage.</summary>
public abstract class ElixirHitSystem<TAction> : ElixirActionSystem<TAction>, IAdvanceTickPre
    where TAction : struct, IStructComponent
{
    public void AdvanceTickPre(in float deltaTime) => ApplyAll();

    protected static void Multiply(in Entity trigger, float multiplier)
    {
        if (trigger.Has<UnitDamageRuntime>())
            BulletUtils.MultiplyDamage(in trigger, multiplier);
        else if (trigger.Has<DamageHit>())
            trigger.Get<DamageHit>().value *= multiplier;
    }
}
