namespace Orrery.Gameplay;

// Calculates the values of a card with perks. Also used outside battles.
public sealed partial class UnitPerksFeature
{
    public int GetCardCount(DataConfig config, in StackArray10<int> perks) =>
        config.Read<CardCount>().value + (TryFindFirst(in perks, out PerkCardCountChange change) ? change.cardsAddition : 0);

    public int GetManaCost(DataConfig config, in StackArray10<int> perks)
    {
        int cost = config.Read<ManaCost>().cost;
        return TryFindFirst(in perks, out PerkCardCostChange change) ? (int)MathF.Ceiling(change.cardCostMultiplier * cost) : cost;
    }

    /// <summary>Returns the cooldown in seconds, rounded to a tenth.</summary>
    /// <param name="tier">Row of the deck, starting at 1.</param>
    public float GetCooldown(DataConfig config, in StackArray10<int> perks, int tier)
    {
        float cooldown = config.Read<CardCooldown>().value;
        for (int i = 0; i < perks.Length; i++)
            if (TryGetPerkConfig(perks[i], out var perk) && TryGetCooldownMultiplier(perk, tier, out float multiplier))
                cooldown *= multiplier;
        return MathF.Round(cooldown * 10f) / 10f;
    }

    internal static bool TryGetCooldownMultiplier(DataConfig perk, int tier, out float multiplier)
    {
        foreach (var item in perk.Read<ModifyBuildingCooldownAfterBuild>().modifiers ?? [])
        {
            multiplier = item.cooldownMultiplier;
            if (item.tier == tier)
                return true;
        }
        multiplier = 1f;
        return false;
    }

    bool TryFindFirst<T>(in StackArray10<int> perks, out T value)
        where T : struct, IComponentStatic
    {
        value = default;
        for (int i = 0; i < perks.Length; i++)
            if (TryGetPerkConfig(perks[i], out var perk) && perk.TryRead(out value))
                return true;
        return false;
    }
}
