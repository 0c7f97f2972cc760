using System.Threading.Channels;
using Grpc.Core;
using Code = Cindermoor.Interop.LobbyError.Types.LobbyErrorCode;

namespace Orrery.Meta;

/// <summary>The connection to a private room. Raises no events after <see cref="Dispose"/>.</summary>
sealed class LobbySession(string lobbyCode, long playerId, int[] mapsAvailable) : IDisposable
{
    const float PingSeconds = 5;

    static readonly LobbyStreamingClientMessage ping = new() { Ping = new LobbyPing() };

    readonly CancellationTokenSource cancellation = new();
    readonly StreamThrottle throttle = new(burst: 1000, perSecond: 500);
    readonly Channel<LobbyStreamingClientMessage> outgoing = Channel.CreateUnbounded<LobbyStreamingClientMessage>();
    bool wasRemoved;

    public string code => lobbyCode;
    public int[] maps => mapsAvailable;

    public event Action<LobbyStreamingServerMessage>? onMessage;

    /// <summary>The connection ended without <see cref="Dispose"/>. With an unknown code it was lost, and the room may still be there.</summary>
    public event Action<LobbyError>? onLobbyError;

    public async Task Run()
    {
        // The match uses the decks stored on the server.
        await Metagame.inventory.StoreEdits();
        if (cancellation.IsCancellationRequested)
            return;
        Engine.current.frame.Interval(PingSeconds, _ => SendMessage(ping), unscaled: true, cancellation.Token);
        SendMessage(
            new LobbyStreamingClientMessage
            {
                JoinRequest = new LobbyJoinRequest
                {
                    Code = lobbyCode,
                    MapsAvailable = { mapsAvailable },
                    ClientVersion = NetworkConfig.instance.GetMatchmakingVersion(),
                    DeckId = Metagame.inventory.CurrentCardDeckId,
                    ElixirDeckId = Metagame.inventory.CurrentElixirDeckId,
                },
            }
        );
        var error = await ReadMessages();
        if (cancellation.IsCancellationRequested)
            return;
        Dispose();
        onLobbyError?.Invoke(error);
    }

    /// <summary>Sends messages in order, one at a time.</summary>
    public void SendMessage(LobbyStreamingClientMessage message) => outgoing.Writer.TryWrite(message);

    public void Dispose()
    {
        cancellation.Cancel();
        outgoing.Writer.TryComplete();
    }

    /// <returns>Why the connection has ended.</returns>
    async Task<LobbyError> ReadMessages()
    {
        try
        {
            using var call = Server.calls.matchmaking.Lobby(new Metadata { { "playerId", $"{playerId}" } }, cancellationToken: cancellation.Token);
            WriteMessages(call).Forget();
            while (await throttle.MoveNext(call.ResponseStream, cancellation.Token).IgnoreLateFailure() && !cancellation.IsCancellationRequested)
            {
                var message = call.ResponseStream.Current;
                if (message.Error is { Code: not Code.StartMatchFailed } error)
                    return error;
                wasRemoved |= playerId == (message.KickPlayer?.PlayerId ?? message.BanPlayer?.PlayerId);
                RaiseMessage(message);
            }
            return new LobbyError { Code = wasRemoved ? Code.Closed : Code.Unknown };
        }
        catch (Exception) when (cancellation.IsCancellationRequested)
        {
            return new LobbyError();
        }
        catch (RpcException e)
        {
            return e.StatusCode switch
            {
                StatusCode.NotFound => new LobbyError { Code = Code.Closed },
                StatusCode.FailedPrecondition => new LobbyError { Code = Code.Closed, Message = PrivateBattles.otherServer },
                _ => new LobbyError(),
            };
        }
        catch (ObjectDisposedException)
        {
            // The writer has disposed the call.
            return new LobbyError();
        }
    }

    async Task WriteMessages(AsyncDuplexStreamingCall<LobbyStreamingClientMessage, LobbyStreamingServerMessage> call)
    {
        try
        {
            await foreach (var message in outgoing.Reader.ReadAllAsync(cancellation.Token))
                await call.RequestStream.WriteAsync(message, cancellation.Token);
        }
        catch (Exception e) when (e is RpcException or IOException or InvalidOperationException or OperationCanceledException)
        {
            // Ends reading too: a player who can't send isn't in the room.
            call.Dispose();
        }
    }

    // An exception in a screen must not end the connection.
    void RaiseMessage(LobbyStreamingServerMessage message)
    {
        try
        {
            onMessage?.Invoke(message);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
