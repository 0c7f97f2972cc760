using Cindermoor.Interop;
using Grpc.Core;
using Orrery.App;
using Orrery.Meta;

namespace Orrery;

/// <summary>Asks the server for a match until there is one.</summary>
static class MatchSearch
{
    const float secondsBeforeReopening = 1f;

    static readonly MatchmakeResponse nothingFound = new() { Status = MatchmakingStatus.GameNotFound };

    /// <summary>
    /// Ends with a match, when the search is cancelled, or with the first failed call; a stream that ends by itself is opened
    /// again.
    /// </summary>
    public static async Task<MatchmakeResponse> Find(BattleParameters parameters, CancellationToken cancel)
    {
        var request = CreateMatchmakeRequest(parameters);
        try
        {
            // The server takes the deck that it knows, and a call may have been lost when the player changed his.
            await Metagame.inventory.StoreEdits().WaitAsync(cancel);
            for (
                int attempts = Math.Min(BattleConfig.instance.findMatchAttempts, 1);
                attempts > 0;
                await Engine.current.frame.Delay(secondsBeforeReopening, unscaled: true, cancel)
            )
            {
                using var search = Net.Session.current.services.matchmaking.Matchmake(request, cancellationToken: cancel);
                while (await search.ResponseStream.MoveNext(cancel).MayOutliveUs())
                    if (search.ResponseStream.Current is { Status: MatchmakingStatus.Complete } found)
                        return found;
                    else
                        SearchNews.current = search.ResponseStream.Current;
            }
        }
        catch (Exception e) when (cancel.IsCancellationRequested && e is RpcException or OperationCanceledException) { }
        catch (RpcException e)
        {
            Log.Info($"The search for a match has failed: {e.StatusCode}. {e.Status.Detail}");
        }
        finally
        {
            SearchNews.current = null;
        }
        return nothingFound;
    }

    static MatchmakeRequest CreateMatchmakeRequest(BattleParameters parameters) =>
        new()
        {
            MatchmakingMode = parameters.partyType,
            GameMode = parameters.gameMode,
            MapId =
            {
                Net.Settings.isDeveloperBuild && MapUtils.GetCustomMapId() is { } chosen ? [chosen]
                : parameters.selectedMapIds is { Length: > 0 } maps ? maps
                : [-1],
            },
            DeckId = Metagame.inventory.CurrentCardDeckId,
            ElixirDeckId = Metagame.inventory.CurrentElixirDeckId,
            ClientVersion = NetworkConfig.instance.GetMatchmakingVersion(),
            SaveReplay = parameters.customMap is not { Length: > 0 },
        };
}
