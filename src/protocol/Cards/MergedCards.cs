namespace Cindermoor.Interop;

/// <summary>What merged cards have cost, and how far it carries the card that they become. Clients show it before the server does it.</summary>
public static class MergedCards
{
    /// <summary>The new card gets no higher than the highest of them. What its levels don't take is left.</summary>
    /// <param name="merged">The levels of the merged cards.</param>
    /// <param name="steps">What each level costs.</param>
    public static (int Level, int Gold, int Shards) Carry(IReadOnlyCollection<int> merged, Rarity target, IReadOnlyCollection<CardUpgradeConfigProto> steps)
    {
        int gold = merged.Sum(level => steps.Where(step => step.Level <= level).Sum(step => step.Gold)),
            shards = merged.Sum(level => steps.Where(step => step.Level <= level).Sum(step => step.Shards));
        int reached = Math.Min(LevelFor(target, gold, shards, steps), merged.DefaultIfEmpty().Max());
        return (reached, Rest(gold, reached, steps, step => step.Gold), Rest(shards, reached, steps, step => step.Shards));
    }

    /// <summary>The highest level that a card of this rarity reaches for so much.</summary>
    public static int LevelFor(Rarity rarity, int gold, int shards, IEnumerable<CardUpgradeConfigProto> steps)
    {
        int level = 0;
        foreach (var step in steps.Where(step => step.MaxLevelForRarity <= rarity))
        {
            (gold, shards) = (gold - step.Gold, shards - step.Shards);
            if (gold < 0 || shards < 0)
                break;
            level++;
        }
        return level;
    }

    /// <summary>What is left of an amount once the level is paid.</summary>
    public static int Rest(int amount, int level, IEnumerable<CardUpgradeConfigProto> steps, Func<CardUpgradeConfigProto, int> costOf)
    {
        foreach (var step in steps.Where(step => step.Level <= level))
        {
            if (amount < costOf(step))
                break;
            amount -= costOf(step);
        }
        return amount;
    }
}
