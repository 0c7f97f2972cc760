namespace Orrery.Gameplay;

/// <summary>The unit's death gives mana.</summary>
public struct PerkActionManaRefund : IStructComponent
{
    /// <summary>Share of the card's cost for its owner.</summary>
    public float multiplierToLoser;

    /// <summary>Share of the card's cost for who hit it last.</summary>
    public float multiplierToHitter;
}

public sealed class PerkManaRefundSystem : PerkActionPre<PerkActionManaRefund>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionManaRefund action, in Entity activation)
    {
        var unit = happened.triggerEntity;
        if (GetFeature<UnitsFeature>().GetDataConfigHeader(unit.Read<UnitTypeComponent>().unitType) is not { } header)
            return;
        int cost = PlayerUtils.GetUnitCardCost(UnitUtils.GetOwner(in unit), unit.Read<UnitSlot>().slotId, header);
        ref var reward = ref unit.Get<OnUnitDestroyMana>();
        reward.valueToLoser += action.multiplierToLoser * cost;
        reward.valueToHitter += action.multiplierToHitter * cost;
    }
}
