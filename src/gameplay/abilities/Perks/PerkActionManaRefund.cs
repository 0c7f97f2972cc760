namespace Orrery.Gameplay;

/// <summary>Players get mana when the unit dies.</summary>
public struct PerkActionManaRefund : IStructComponent
{
    /// <summary>Mana for the owner, as a share of the card's cost.</summary>
    public float multiplierToLoser;

    /// <summary>Mana for the player who hit the unit last, as a share of the card's cost.</summary>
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
