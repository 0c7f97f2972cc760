namespace Orrery.Meta;

public sealed class BountyBoardSeason : QuestSeason
{
    BountyBoardSeason(BountyBoardSeasonConfigProto config)
        : base(config.Season, config.StartDate.ToDateTime(), config.EndDate.ToDateTime())
    {
        (cmPool, requiredNfts) = (config.CmPool ?? new TokenValueSerialized(), config.RequiredNfts);
        (rerollCurrencyType, rerollCost) = (config.RerollCurrency, config.RerollCost ?? new DecimalValue());
    }

    /// <summary>Tokens for all players together.</summary>
    public TokenValueSerialized cmPool { get; }

    public PriceType rerollCurrencyType { get; }
    public decimal rerollCost { get; }

    /// <summary>How many collectible cards it takes to join.</summary>
    public int requiredNfts { get; }

    public static BountyBoardSeason Create(BountyBoardSeasonConfigProto config) => new(config);
}
