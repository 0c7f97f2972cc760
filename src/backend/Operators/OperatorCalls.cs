using Backend.Accounts;
using Backend.Configuration;
using Backend.Rules;
using Backend.Services;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Operators;

internal sealed class OperatorCalls(Maintenance maintenance, Players players, PushStreams streams, CurrentConfig config, ILogger<OperatorCalls> log)
    : OperatorService.OperatorServiceBase
{
    // As much as the news show.
    const int LongestText = 500;

    public override Task<Empty> AnnounceMaintenance(MaintenanceChange request, ServerCallContext context)
    {
        if (request.IsMaintenance && (request.StartTime is null || request.Duration is null))
            throw Refusal.BadRequest("A maintenance has a beginning and a length.");
        maintenance.Announce(request);
        if (request.IsMaintenance)
            log.LogInformation(
                "Nobody comes in from {Start:yyyy-MM-dd HH:mm} UTC on, for {Duration}.",
                request.StartTime.ToDateTime(),
                request.Duration.ToTimeSpan()
            );
        else
            log.LogInformation("The maintenance is over.");
        return Task.FromResult(new Empty());
    }

    public override Task<Empty> Block(BlockRequest request, ServerCallContext context)
    {
        var player = Find(request.Player);
        players.Block(player, !request.IsOver);
        if (!request.IsOver)
            streams.End(player.Id, Players.ClosedAccount);
        log.LogInformation("{Player} {May} come in.", player, request.IsOver ? "may" : "may no longer");
        return Task.FromResult(new Empty());
    }

    public override Task<Empty> SendGift(GiftRequest request, ServerCallContext context)
    {
        if (request.Text.Length is 0 or > LongestText)
            throw Refusal.BadRequest($"The words to the player are 1 to {LongestText} letters.");
        var player = Find(request.Player);
        if (!config.Current.Tables.Rewards.Rewards.Any(reward => reward.Id == request.RewardId))
            throw Refusal.NotFound($"There is no reward {request.RewardId}. rewards.json has them all.");
        player.Change(state =>
        {
            News.Give(state, request.RewardId, request.Text);
            return true;
        });
        log.LogInformation("{Player} finds reward {Reward} among his news.", player, request.RewardId);
        return Task.FromResult(new Empty());
    }

    Player Find(long id) => players.Find(id) ?? throw Refusal.NotFound($"There is no player {id}. The log has everybody's number behind his name.");
}
