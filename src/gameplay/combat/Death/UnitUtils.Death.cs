namespace Orrery.Gameplay;

public static partial class UnitUtils
{
    /// <summary>A unit that goes can be played again. Cards that make several units come back once: the count never passes its limit.</summary>
    public static void ReturnCard(in Entity unit)
    {
        if (!unit.Has<IsUnit>() || !unit.Has<UnitSlot>())
            return;
        var owner = GetOwner(in unit);
        int slot = unit.Read<UnitSlot>().slotId,
            count = PlayerUtils.GetCardCount(in owner, slot);
        if (count < 0 || Worlds.current.GetFeature<UnitsFeature>()!.GetDataConfigHeader(unit.Read<UnitTypeComponent>().unitType) is not { } card)
            return;
        if (count < PlayerUtils.GetUnitCardMaxCount(in owner, slot, card))
            PlayerUtils.SetCardCount(in owner, slot, count + 1);
    }
}
