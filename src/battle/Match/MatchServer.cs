using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;
using Orrery.App;
using Orrery.Configs;
using Orrery.Meta;

namespace Orrery;

/// <summary>Gives out matches, and decides what the player gets for them.</summary>
static class MatchServer
{
    const int mostAttempts = 5;
    const float retrySeconds = 2;

    public static async Task<MatchmakeResponse> Find(BattleParameters parameters)
    {
        var request = new MatchmakeRequest
        {
            MatchmakingMode = parameters.partyType, GameMode = parameters.gameMode, MapId = { parameters.selectedMapIds is { Length: > 0 } maps ? maps : [-1] },
            DeckId = Metagame.inventory.CurrentCardDeckId, ElixirDeckId = Metagame.inventory.CurrentElixirDeckId,
            ClientVersion = NetworkConfig.instance.GetMatchmakingVersion(),
        };
        try
        {
            using var search = Net.Session.current.services.matchmaking.Matchmake(request);
            while (await search.ResponseStream.MoveNext(default))
                if (search.ResponseStream.Current is { Status: MatchmakingStatus.Complete } found)
                    return found;
        }
        catch (RpcException e)
        {
            throw new BattleLoadException("The server has no match for you at the moment.", e);
        }
        throw new BattleLoadException("The server has found no match.");
    }

    /// <summary>Reports the end until the server has answered; it counts once.</summary>
    /// <returns>Nothing when the server can't be reached.</returns>
    public static async Task<BattleFinishMatchResponse?> Finish(MatchInfo match, BattleStatistics statistics, BattleFinishMatchRequest result)
    {
        for (int attempt = 1; attempt <= mostAttempts; attempt++)
        {
            try
            {
                return await Report(match, statistics, result);
            }
            catch (RpcException e)
            {
                Log.Info($"The end of the match could not be reported: {e.Status.StatusCode}. {e.Status.Detail}");
            }
            await Engine.current.frame.Delay(retrySeconds, unscaled: true);
        }
        return null;
    }

    static async Task<BattleFinishMatchResponse?> Report(MatchInfo match, BattleStatistics statistics, BattleFinishMatchRequest result)
    {
        var service = ClientServiceFactory.Create<BattleService.BattleServiceClient>(
            match.ServiceUrl.GetUrl(Net.Settings.GetSchemePreferences()), Net.Session.current.identity!.sessionToken.sessionToken, webSocketMode: true);
        try
        {
            using var call = service.Echo(new Metadata { { "matchId", $"{match.MatchId}" } });
            await call.RequestStream.WriteAsync(Any.Pack(statistics));
            await call.RequestStream.WriteAsync(Any.Pack(result));
            while (await call.ResponseStream.MoveNext(default))
                if (call.ResponseStream.Current.TryUnpack(out BattleFinishMatchResponse answer))
                    return answer;
            return null;
        }
        finally
        {
            ClientServiceFactory.Release(service);
        }
    }
}
