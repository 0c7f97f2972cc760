using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class BulkDataCalls(QuestCalls quests, CurrentConfig config) : BulkDataService.BulkDataServiceBase
{
    public override Task<GetAllResponse> GetAll(Empty request, ServerCallContext context)
    {
        var player = CallGate.PlayerOf(context);
        var (current, previous) = quests.Boards(player);
        var state = player.State;
        return Task.FromResult(
            new GetAllResponse
            {
                Currencies = Holdings.Currencies(state),
                Cards = Holdings.Cards(state),
                Shards = Holdings.Shards(state),
                Decks = Holdings.Decks(state),
                CurrentQuests = current,
                PreviousQuests = previous,
                UserProfile = state.Profile,
                Announcements = Holdings.Announcements(state, config.Current, config.Now),
                Skins = Holdings.Skins(state),
                CardLocks = Holdings.CardLocks(state, config.Current, config.Now),
            }
        );
    }
}
