namespace Orrery.Meta;

// All recipes that lead to a rarity. Each card that a step takes may be one of the player's, or one that a step below makes.
public sealed partial class RankUp
{
    readonly Dictionary<Rarity, List<RankUpSchema>> schemaStorage = [];
    RankUpConfigProto? schemasSource;

    /// <summary>Does nothing when the rules are the same as last time.</summary>
    public void InitAllRankUpSchemesCombinations()
    {
        if (ServerConfigs.rankUp is not { } rules || rules.Equals(schemasSource))
            return;
        schemasSource = rules;
        schemaStorage.Clear();
        foreach (var step in rules.Rarities)
        {
            if (schemaStorage.ContainsKey(step.ToRarity) || !TryGetPrevRarityConfig(step.ToRarity, out var way))
                continue;
            // The highest rarity takes no cards that are made on the way.
            var made = step.ToRarity == Rarity.Mystic ? [] : schemaStorage.GetValueOrDefault(way!.FromRarity) ?? [];
            var found = new List<RankUpSchema>();
            FillCombinations(way!.FromRarity, new RankUpSchema(step.ToRarity, way.UsdPrice), found, made, way.Amount, from: -1);
            schemaStorage[step.ToRarity] = found;
        }
    }

    /// <summary>What the player's cards of a unit allow, by the rarity that comes out.</summary>
    public Dictionary<Rarity, List<RankUpSchema>> GetRankUpSchemasForUnit(int baseUnitTypeId)
    {
        var owned = CountCards(baseUnitTypeId);
        return Enum.GetValues<Rarity>()
            .ToDictionary(rarity => rarity, rarity => (schemaStorage.GetValueOrDefault(rarity) ?? []).FindAll(schema => schema.IsCoveredBy(owned)));
    }

    /// <param name="unitId">The id with its rarity.</param>
    public static bool HasEnoughSuitableCardsOfUnitType(int unitId, int cardsAmount) =>
        cardsAmount <= 0 || Metagame.inventory.cards.Value?.Count(card => card.data.UnitId == unitId && HasSuitableStatusForRankUp(card)) >= cardsAmount;

    /// <summary>Some recipe leads from this card's unit to its next rarity.</summary>
    public bool HasEnoughCardsForRankUp(Card card)
    {
        if (!TryGetNextRarity(card.data.Rarity, out var next) || !schemaStorage.TryGetValue(next, out var schemas))
            return false;
        var owned = CountCards(card.data.UnitId);
        return schemas.Exists(schema => schema.IsCoveredBy(owned));
    }

    /// <param name="from">-1 stands for a card of the player's. Slots are filled in rising order, since their order makes no other recipe.</param>
    static void FillCombinations(
        Rarity sourceRarity,
        RankUpSchema schema,
        List<RankUpSchema> resultList,
        List<RankUpSchema> derivedSchemas,
        int totalItemsToMerge,
        int from
    )
    {
        if (totalItemsToMerge < 1)
        {
            if (!resultList.Exists(schema.TakesTheSame))
                resultList.Add(schema);
            return;
        }
        for (int index = from; index < derivedSchemas.Count; index++)
        {
            var next = schema.Clone();
            if (index < 0)
                next.Add(sourceRarity);
            else
                next.Add(derivedSchemas[index]);
            FillCombinations(sourceRarity, next, resultList, derivedSchemas, totalItemsToMerge - 1, index);
        }
    }

    static int[] CountCards(int unitId)
    {
        int[] owned = new int[(int)Rarity.Mystic + 1];
        foreach (var card in Metagame.inventory.cards.Value ?? [])
            if (card.data.UnitId % 1000 == unitId % 1000 && HasSuitableStatusForRankUp(card))
                owned[(int)card.data.Rarity]++;
        return owned;
    }
}
