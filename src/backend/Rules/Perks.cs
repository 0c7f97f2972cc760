using Backend.Accounts;
using Backend.Configuration;
using Cindermoor.Interop;

namespace Backend.Rules;

/// <summary>Small advantages that are drawn for each card. The rarer it is, the more it has, each of another kind.</summary>
internal static class Perks
{
    /// <summary>Fills up what the card lacks.</summary>
    /// <param name="former">Perks that don't come again as long as there are others: nobody pays for what he has had.</param>
    public static void Draw(PlayerState player, Card card, GameConfig config, IReadOnlyCollection<int>? former = null)
    {
        var tables = config.Tables.Units;
        int[] kinds =
        [
            .. tables
                .UnitPerksUnits.Where(row => row.UnitTypeId % 1000 == card.UnitId % 1000)
                .Select(row => row.PerkTypeId)
                .Except(card.Perks.Select(perk => tables.UnitPerks.FirstOrDefault(row => row.PerkId == perk.PerkConfigId)?.PerkTypeId ?? 0)),
        ];
        Dice.Random.Shuffle(kinds);
        int missing = (int)card.Rarity - card.Perks.Count;
        var spare = kinds.Skip(missing).ToList();
        foreach (int kind in kinds.Take(missing))
        {
            var known = tables.UnitPerks.Where(row => row.PerkTypeId == kind).ToList();
            var rarity = DrawRarity(player, tables.UnitPerksRarities.Where(row => known.Exists(perk => perk.Rarity == row.PerkRarity)).ToList());
            var drawn = known.First(perk => perk.Rarity == rarity);
            if (former?.Contains(drawn.PerkId) == true && FindOther(rarity) is { } other)
            {
                drawn = other;
                spare.Remove(other.PerkTypeId);
            }
            card.Perks.Add(new Card.Types.CardPerk { PerkConfigId = drawn.PerkId, PerkDbId = Rewards.NewId(player, "p") });
        }

        UnitPerkConfigProto? FindOther(Rarity rarity) =>
            spare
                .SelectMany(kind => tables.UnitPerks.Where(row => row.PerkTypeId == kind && row.Rarity == rarity))
                .FirstOrDefault(row => !former.Contains(row.PerkId));
    }

    public static bool IsMissing(Card.Types.CardPerk perk, GameConfig config) => config.Tables.Units.UnitPerks.All(row => row.PerkId != perk.PerkConfigId);

    /// <summary>Draws others in place of those that the content no longer has.</summary>
    /// <returns>False when it has all of them.</returns>
    public static bool ReplaceMissing(PlayerState player, Card card, GameConfig config)
    {
        var known = card.Perks.Where(perk => !IsMissing(perk, config)).ToList();
        if (known.Count == card.Perks.Count)
            return false;
        card.Perks.Clear();
        card.Perks.AddRange(known);
        Draw(player, card, config);
        return true;
    }

    /// <summary>The best perks of merged cards stay, one of each kind. There is room left for a new one.</summary>
    public static void PassOn(IEnumerable<Card> merged, Card card, GameConfig config)
    {
        var known = config.Tables.Units.UnitPerks.ToDictionary(row => row.PerkId);
        card.Perks.AddRange(
            merged
                .SelectMany(used => used.Perks)
                .Where(perk => known.ContainsKey(perk.PerkConfigId))
                .OrderByDescending(perk => known[perk.PerkConfigId].Rarity)
                .DistinctBy(perk => known[perk.PerkConfigId].PerkTypeId)
                .Take((int)card.Rarity - 1)
        );
    }

    /// <summary>Draws all perks anew but the named ones, each of which makes it dearer.</summary>
    public static Card Reroll(PlayerState player, RerollUnitPerksRequest request, GameConfig config)
    {
        var card = Cards.FindAtHome(player, request.UnitId);
        var kept = card.Perks.Where(perk => request.LockedPerkId.Contains(perk.PerkDbId)).ToList();
        if (kept.Count != request.LockedPerkId.Distinct().Count())
            throw Refusal.NotFound("There is no such perk.");
        if (kept.Count == card.Perks.Count)
            throw Refusal.NotPossible("No perk is left to draw.");
        var row =
            config.Tables.Units.UnitPerksReroll.FirstOrDefault(row => row.UnitRarity == card.Rarity)
            ?? throw Refusal.NotPossible("Perks of this rarity stay as they are.");

        // As the client shows it: amounts have nine decimals, at each step.
        var price = row.Price;
        for (int i = 0; i < kept.Count; i++)
            price = (decimal)price * row.PerkLockModifier;
        Wallet.Pay(player, [UniversalPrice.Convert(row.PriceType, price)], config, request.RateId);
        int[] former = [.. card.Perks.Except(kept).Select(perk => perk.PerkConfigId)];
        card.Perks.Clear();
        card.Perks.AddRange(kept);
        Draw(player, card, config, former);
        return card;
    }

    /// <summary>By chance, but whoever has waited for a rarity for long enough gets it.</summary>
    static Rarity DrawRarity(PlayerState player, List<UnitPerkRaritiesConfigProto> rows)
    {
        var drawn =
            rows.LastOrDefault(row => row.GuaranteeRollsMin > 0 && DrawsSince(row) >= Dice.Random.Next(row.GuaranteeRollsMin, row.GuaranteeRollsMax + 1))
            ?? Rewards.Pick(rows, row => row.Weight);
        foreach (var row in rows)
            player.PerkDraws[(int)row.PerkRarity] = row == drawn ? 0 : DrawsSince(row);
        return drawn.PerkRarity;

        int DrawsSince(UnitPerkRaritiesConfigProto row) => player.PerkDraws.GetValueOrDefault((int)row.PerkRarity) + 1;
    }
}
