namespace Orrery.Gameplay;

/// <summary>Shows activations on units, but only those of a living unit's perks.</summary>
public sealed class PerkAddVisualOnActivationSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PerkAddStatusOnEffectSystem").With<PerkActivateEvent>().With<PerkLink>().With<PerkOwner>().Push();

    public void AdvanceTick(in Entity activation, in float deltaTime)
    {
        if (!activation.Read<PerkLink>().perk.GetData()!.TryRead(out PerkVisualOnCondition look))
            return;
        ref readonly var happened = ref activation.Read<PerkActivateEvent>();
        ApplyEffect(in happened.sourceUnit, in happened.targetUnit, in activation.Read<PerkOwner>().owner, in look);
    }

    static void ApplyEffect(in Entity sourceUnit, in Entity targetUnit, in Entity ownerUnit, in PerkVisualOnCondition perkStatusOnCondition)
    {
        var unit = PerkAddStatusOnActivation.Choose(in sourceUnit, in targetUnit, in ownerUnit, perkStatusOnCondition.perkStatusTarget);
        if (!unit.IsAlive() || !CheckAdditionalCondition(in unit, in perkStatusOnCondition))
            return;
        var effect = EffectUtils.Spawn(in unit, perkStatusOnCondition.duration, perkStatusOnCondition.viewSource);
        if (!effect.IsEmpty())
            UnitUtils.SetOwner(in effect, UnitUtils.GetOwner(in unit), sendEvent: false);
    }

    static bool CheckAdditionalCondition(in Entity unit, in PerkVisualOnCondition perkStatusOnCondition) =>
        perkStatusOnCondition.additionalCase != AdditionalConditionCase.ArmorGreaterThan
        || unit.Read<UnitArmorRuntime>().value > perkStatusOnCondition.additionalCaseValue;
}
