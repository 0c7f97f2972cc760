namespace Orrery.Gameplay;

// All gains and payments of a tick are collected in PlayerManaAdd, which the mana feature applies once.
public static partial class PlayerUtils
{
    public static int GetMana(in Entity player) => player.Read<PlayerMana>().value;

    /// <summary>Whether the player has enough mana. All payments use this check, which subtracts what was already paid in this tick.</summary>
    public static bool HasMana(in Entity player, int mana) => mana < 1 || GetMana(in player) - player.Read<PlayerManaAdd>().paid >= mana;

    public static bool HasManaForUnit(in Entity player, int unitSlotId, DataConfig configHeader) =>
        HasMana(in player, GetUnitCardCost(in player, unitSlotId, configHeader));

    public static bool HasManaForBuilding(in Entity player, DataConfig configHeader) => HasMana(in player, GetBuildingCardCost(in player, configHeader));

    /// <summary>Returns false without taking any mana if the player doesn't have enough.</summary>
    public static bool SubtractMana(in Entity player, int value)
    {
        if (!HasMana(in player, value))
            return false;
        ref var change = ref player.Get<PlayerManaAdd>();
        change.value -= value;
        change.paid += math.max(value, 0);
        return true;
    }

    public static void AddMana(in Entity player, int value) => player.Get<PlayerManaAdd>().value += value;

    /// <summary>Fractions are added up until they make a whole point.</summary>
    public static void AddMana(in Entity player, float value)
    {
        // Fractions like 0.15 aren't exact in binary, but three times a third must still make one point.
        const float rounding = 0.001f;
        ref float part = ref player.Get<PlayerMana>().part;
        part += value;
        int whole = (int)MathF.Floor(part + rounding);
        part -= whole;
        if (whole > 0)
            AddMana(in player, whole);
    }
}
