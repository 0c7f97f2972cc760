namespace Orrery.Gameplay;

// All gains and spendings of a tick go to PlayerManaAdd, which the mana feature applies once.
public static partial class PlayerUtils
{
    public static int GetMana(in Entity player) => player.Read<PlayerMana>().value;

    /// <summary>The one test for all payments. What has been paid in this tick cannot be paid again.</summary>
    public static bool HasMana(in Entity player, int mana) => mana < 1 || GetMana(in player) - player.Read<PlayerManaAdd>().paid >= mana;

    public static bool HasManaForUnit(in Entity player, int unitSlotId, DataConfig configHeader) =>
        HasMana(in player, GetUnitCardCost(in player, unitSlotId, configHeader));

    public static bool HasManaForBuilding(in Entity player, DataConfig configHeader) => HasMana(in player, GetBuildingCardCost(in player, configHeader));

    /// <summary>False, and nothing is taken, when the player has less.</summary>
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

    /// <summary>Parts of a mana add up until they make a whole one.</summary>
    public static void AddMana(in Entity player, float value)
    {
        // Shares like 0.15 are none exactly: three times a third must be one.
        const float rounding = 0.001f;
        ref float part = ref player.Get<PlayerMana>().part;
        part += value;
        int whole = (int)MathF.Floor(part + rounding);
        part -= whole;
        if (whole > 0)
            AddMana(in player, whole);
    }
}
