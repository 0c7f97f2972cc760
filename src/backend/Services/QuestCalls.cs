using Backend.Accounts;
using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class QuestCalls(CurrentConfig config) : QuestsService.QuestsServiceBase
{
    public (CurrentQuestsResponse Current, PreviousQuestsResponse Previous) Boards(Player player)
    {
        var now = config.Now;
        player.Change(state => { QuestBoards.Refresh(state, config.Current, now); return true; });
        var boards = QuestBoards.ByCurrent(player.State, config.Current, now);
        return (new CurrentQuestsResponse { Quests = { boards[true] } }, new PreviousQuestsResponse { Quests = { boards[false] } });
    }

    public override Task<CurrentQuestsResponse> GetCurrentQuestsState(Empty request, ServerCallContext context) =>
        Task.FromResult(Boards(CallGate.PlayerOf(context)).Current);

    public override Task<PreviousQuestsResponse> GetPreviousQuestsState(Empty request, ServerCallContext context) =>
        Task.FromResult(Boards(CallGate.PlayerOf(context)).Previous);

    public override Task<QuestResponse> GetQuestState(QuestRequest request, ServerCallContext context)
    {
        var player = CallGate.PlayerOf(context);
        Boards(player);
        var quest = player.State.Quests.FirstOrDefault(
            quest => quest.Type == request.Type && quest.Season == request.Season && quest.Tour == request.Tour);
        return Task.FromResult(new QuestResponse { Quest = quest ?? throw Refusal.NotFound("There is no such board.") });
    }

    public override Task<Empty> UpdateCurrentQuests(Empty request, ServerCallContext context)
    {
        Boards(CallGate.PlayerOf(context));
        return Task.FromResult(new Empty());
    }

    public override Task<ClaimQuestRewardResponse> ClaimQuestReward(ClaimQuestRewardRequest request, ServerCallContext context) =>
        Task.FromResult(CallGate.PlayerOf(context).Change(player =>
        {
            QuestBoards.Refresh(player, config.Current, config.Now);
            var answer = QuestBoards.Claim(player, request, config.Current);
            if (request.Type == QuestType.BattlePass)
                QuestBoards.Report(player, Deed.ClaimedBattlePass, config.Current, config.Now);
            else if (request.Type == QuestType.TrophyRoad)
                QuestBoards.Report(player, Deed.ClaimedTrophyRoad, config.Current, config.Now);
            return answer;
        }));

    public override Task<TrophyPoolResponse> RefillTrophyPool(Empty request, ServerCallContext context) =>
        Task.FromResult(CallGate.PlayerOf(context).Change(player => TrophyPool.Refill(player, config.Current, config.Now)));

    /// <summary>Clients report only what the server can't see: that a screen was opened.</summary>
    public override Task<NoviceTaskCompletionResponse> UpdateNoviceQuest(NoviceTaskCompletionRequest request, ServerCallContext context)
    {
        if (request.TaskType != NoviceTaskType.GoToScreen)
            throw Refusal.BadRequest("The server counts this task itself.");
        var player = CallGate.PlayerOf(context);
        player.Change(state =>
        {
            QuestBoards.Report(state, Deed.OpenedScreen(request.Condition), config.Current, config.Now);
            return true;
        });
        return Task.FromResult(new NoviceTaskCompletionResponse
        {
            Quest = player.State.Quests.FirstOrDefault(quest => quest.Type == QuestType.Novice),
        });
    }
}
