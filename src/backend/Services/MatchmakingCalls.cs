using Backend.Accounts;
using Backend.Rules;
using Cindermoor.Interop;
using Grpc.Core;

namespace Backend.Services;

internal sealed class MatchmakingCalls(Lobbies lobbies, TimeProvider clock, IHostApplicationLifetime server)
    : MatchmakingService.MatchmakingServiceBase
{
    // Clients ping every 5 seconds.
    static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(20);

    public override Task<CreateLobbyResponse> CreateLobby(CreateLobbyRequest request, ServerCallContext context) =>
        Task.FromResult(new CreateLobbyResponse { Code = lobbies.Create(request.ClientVersion) });

    public override async Task Lobby(
        IAsyncStreamReader<LobbyStreamingClientMessage> requests, IServerStreamWriter<LobbyStreamingServerMessage> answers, ServerCallContext context)
    {
        var player = CallGate.PlayerOf(context);
        if (context.RequestHeaders.GetValue("playerId") is { } named && named != $"{player.Id}")
            throw new RpcException(new Status(StatusCode.PermissionDenied, "That is somebody else."));
        if (!await requests.MoveNext(context.CancellationToken) || requests.Current.JoinRequest is not { } join)
            throw Refusal.BadRequest("The first message names the room.");
        var lobby = lobbies.Find(join.Code) ?? throw Refusal.NotFound("There is no such room.");

        using var end = CancellationTokenSource.CreateLinkedTokenSource(context.CancellationToken, server.ApplicationStopping);
        var seat = lobby.Join(CreateMatchPlayer(player.State, join.DeckId), join.ClientVersion);
        var listening = ListenAsync(lobby, seat, requests, end.Token);
        try
        {
            await foreach (var news in seat.News.Reader.ReadAllAsync(end.Token))
                await answers.WriteAsync(news, end.Token);
        }
        catch (OperationCanceledException) when (server.ApplicationStopping.IsCancellationRequested)
        {
            throw new RpcException(new Status(StatusCode.Unavailable, "The server stops."));
        }
        finally
        {
            lobby.Leave(seat);
            await end.CancelAsync();
            await listening;
        }
    }

    /// <summary>Until the client says no more, or nothing for too long. Then its news end too.</summary>
    async Task ListenAsync(Lobby lobby, Lobby.Seat seat, IAsyncStreamReader<LobbyStreamingClientMessage> requests, CancellationToken end)
    {
        using var silence = clock.CreateTimer(_ => seat.News.Writer.TryComplete(), null, LongestSilence, Timeout.InfiniteTimeSpan);
        try
        {
            while (await requests.MoveNext(end))
            {
                silence.Change(LongestSilence, Timeout.InfiniteTimeSpan);
                lobby.Handle(seat, requests.Current);
            }
        }
        catch (Exception e) when (e is OperationCanceledException or IOException or InvalidOperationException or RpcException)
        {
            // The connection is gone, or this side has ended the call.
        }
        finally
        {
            seat.News.Writer.TryComplete();
        }
    }

    /// <summary>What others may see of him.</summary>
    static MatchPlayer CreateMatchPlayer(PlayerState player, int deckId)
    {
        var deck = player.Decks.FirstOrDefault(deck => deck.Id == deckId) ?? throw Refusal.NotFound("There is no such deck.");
        return new MatchPlayer
        {
            Profile = player.Profile.Base.Clone(),
            League = player.Profile.League,
            Units = { deck.Slots.Where(slot => slot.HasCard).Select(slot => CreateUnit(player, slot)) },
        };
    }

    static MatchPlayerUnit CreateUnit(PlayerState player, Deck.Types.Slot slot)
    {
        var card = player.Cards.First(card => card.Id == slot.CardId);
        return new MatchPlayerUnit
        {
            UnitId = card.UnitId,
            Level = card.Level,
            SlotId = slot.SlotId,
            Perks = { card.Perks.Select(perk => new MatchPlayerUnit.Types.PlayerUnitPerk { PerkId = perk.PerkConfigId }) },
            Skin = card.HasSkin && player.Skins.FirstOrDefault(skin => skin.Id == card.SkinId) is { } skin
                ? new MatchPlayerUnit.Types.PlayerUnitSkin { SkinId = skin.SkinId } : null,
        };
    }
}
