namespace Orrery.Gameplay;

public struct PerkActionAddPiercingCoefficient : IStructComponent
{
    /// <summary>Additional share of the damage that ignores armour.</summary>
    public float piercingMultiplierCoefficient;
}

public sealed class PerkAddPiercingCoefficientSystem : PerkActionPre<PerkActionAddPiercingCoefficient>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAddPiercingCoefficient action, in Entity activation)
    {
        if (happened.triggerEntity.Has<DamageHit>() && !happened.triggerEntity.Read<DamageHit>().bullet.Has<IsBulletReflected>())
            happened.triggerEntity.Get<DamageHit>().piercingCoefficient += action.piercingMultiplierCoefficient;
    }
}
