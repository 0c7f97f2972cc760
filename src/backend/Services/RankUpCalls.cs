using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class RankUpCalls(CurrentConfig config, PushStreams streams) : RankUpService.RankUpServiceBase
{
    /// <summary>None: this server is done at once.</summary>
    public override Task<PendingRankUpsResponse> GetPendingRankUps(Empty request, ServerCallContext context) => Task.FromResult(new PendingRankUpsResponse());

    public override Task<RankUpDiscountTagsPoolResponse> GetRankUpDiscountTagsPool(Empty request, ServerCallContext context) =>
        Task.FromResult(RankUps.Vouchers(CallGate.PlayerOf(context).State, config.Current, config.Now));

    /// <summary>They come back by the clock, whether somebody asks or not.</summary>
    public override Task<RankUpDiscountTagsPoolResponse> RefillRankUpDiscountTagsPool(Empty request, ServerCallContext context) =>
        GetRankUpDiscountTagsPool(request, context);

    public override Task<RankUpResponse> RankUp(RankUpRequest request, ServerCallContext context)
    {
        var player = CallGate.PlayerOf(context);
        var result = player.Change(state =>
        {
            var merged = RankUps.Merge(state, request, config.Current, config.Now);
            QuestBoards.Report(state, Deed.RankedUp(merged.ResultCard.Rarity), config.Current, config.Now);
            return merged;
        });
        streams.Send(new SystemEvent { RankUpProcessed = new RankUpProcessed { Result = result } }, player.Id);
        streams.Send(new SystemEvent { TokenWalletChanged = new TokenWalletChanged { Token = { Wallet.Purse(player.State) } } }, player.Id);
        return Task.FromResult(new RankUpResponse { Result = result });
    }
}
