namespace Orrery.Gameplay;

/// <inheritdoc cref="PerkAddVisualOnActivationSystem"/>
public sealed class PerkAddStatusOnActivation : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PerkAddStatusOnEffectSystem").With<PerkActivateEvent>().With<PerkLink>().With<PerkOwner>().Push();

    public void AdvanceTick(in Entity activation, in float deltaTime)
    {
        var perk = activation.Read<PerkLink>().perk.GetData()!;
        if (!perk.TryRead(out PerkStatusOnCondition status))
            return;
        ref readonly var happened = ref activation.Read<PerkActivateEvent>();
        ApplyEffect(in happened.sourceUnit, in happened.targetUnit, in activation.Read<PerkOwner>().owner, in status, perk.Read<PerkId>().perkId);
    }

    static void ApplyEffect(in Entity sourceUnit, in Entity targetUnit, in Entity ownerUnit, in PerkStatusOnCondition perkStatusOnCondition, int perkId)
    {
        var unit = Choose(in sourceUnit, in targetUnit, in ownerUnit, perkStatusOnCondition.perkStatusTarget);
        if (!unit.IsAlive())
            return;
        bool isTimed = perkStatusOnCondition.duration > 0f;
        float time = isTimed ? perkStatusOnCondition.duration : 1f;
        PerkStatusUtils.AddStatus(
            in unit,
            new PerksStatuses.Item
            {
                perkId = perkId,
                timeTotal = time,
                timeLeft = time,
                calculateProgress = isTimed,
                perkStatusAppearType = PerkStatusAppearType.OnCondition,
            },
            perkStatusOnCondition.replace
        );
    }

    /// <summary>Returns whichever of source and target is the unit with the perk, or the other one.</summary>
    internal static Entity Choose(in Entity source, in Entity target, in Entity owner, PerkStatusTarget wanted)
    {
        bool isOwner = wanted == PerkStatusTarget.Owner;
        return target == owner == isOwner ? target
            : source == owner == isOwner ? source
            : Entity.Empty;
    }
}
