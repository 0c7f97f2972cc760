using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

/// <summary>The vouchers that a player's lords bring. Ranking up isn't served yet, and its feature flag is off.</summary>
internal sealed class RankUpCalls(CurrentConfig config) : RankUpService.RankUpServiceBase
{
    public override Task<PendingRankUpsResponse> GetPendingRankUps(Empty request, ServerCallContext context) =>
        Task.FromResult(new PendingRankUpsResponse());

    public override Task<RankUpDiscountTagsPoolResponse> GetRankUpDiscountTagsPool(Empty request, ServerCallContext context)
    {
        var lords = CallGate.PlayerOf(context).State.Lords.Where(lord => lord.Stacked).ToList();
        var answer = new RankUpDiscountTagsPoolResponse { LastRefillDate = Timestamp.FromDateTime(config.Now) };
        foreach (var tags in config.Current.Tables.RankUp.LordRarityDiscountTagCounts.GroupBy(row => row.DiscountTagRarity))
        {
            int count = tags.Sum(row => row.Count * lords.Count(lord => lord.Rarity == row.LordRarity));
            answer.PoolItems.Add(new RankUpDiscountTagsPoolItemResponse
            {
                Rarity = tags.Key, PoolLimit = count, DiscountTagsCount = count,
            });
        }
        return Task.FromResult(answer);
    }

    public override Task<RankUpDiscountTagsPoolResponse> RefillRankUpDiscountTagsPool(Empty request, ServerCallContext context) =>
        GetRankUpDiscountTagsPool(request, context);
}
