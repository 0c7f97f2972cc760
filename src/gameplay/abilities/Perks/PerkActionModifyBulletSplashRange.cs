namespace Orrery.Gameplay;

public struct PerkActionModifyBulletSplashRange : IStructComponent
{
    public float multiplier;
}

public sealed class PerkBulletModifySplashRangeSystem : PerkActionTick<PerkActionModifyBulletSplashRange>
{
    // Bullets without splash damage must not get a range.
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyBulletSplashRange action, in Entity activation)
    {
        if (happened.triggerEntity.Has<BulletSplashDamage>())
            happened.triggerEntity.Get<BulletSplashDamage>().range *= action.multiplier;
    }
}
