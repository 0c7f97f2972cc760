namespace Orrery.Gameplay;

public struct PerkActionModifyBulletSpeed : IStructComponent
{
    public float multiplier;
}

public sealed class PerkBulletModifySpeedSystem : PerkActionTick<PerkActionModifyBulletSpeed>
{
    // Bullets without speed are melee attacks, which always arrive at once.
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyBulletSpeed action, in Entity activation)
    {
        if (happened.triggerEntity.Has<Speed>())
            happened.triggerEntity.Get<Speed>().value *= action.multiplier;
    }
}
