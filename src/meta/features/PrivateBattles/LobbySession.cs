using System.Threading.Channels;
using Grpc.Core;
using Code = Cindermoor.Interop.LobbyError.Types.LobbyErrorCode;

namespace Orrery.Meta;

/// <summary>One stay in a private room. It tells nothing any more once its owner has closed it.</summary>
sealed class LobbySession(string lobbyCode, long playerId, int[] mapsAvailable) : IDisposable
{
    const float PingSeconds = 5;

    static readonly LobbyStreamingClientMessage ping = new() { Ping = new LobbyPing() };

    readonly CancellationTokenSource cancellation = new();
    readonly Channel<LobbyStreamingClientMessage> outgoing = Channel.CreateUnbounded<LobbyStreamingClientMessage>();
    bool hasMatch;

    public string code => lobbyCode;

    public event Action<LobbyStreamingServerMessage>? onMessage;

    /// <summary>The stay is over, and not by its owner's wish.</summary>
    public event Action<LobbyError>? onLobbyError;

    public async Task Run()
    {
        // It fights with the decks that the server knows.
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
        var error = await Talk();
        if (cancellation.IsCancellationRequested)
            return;
        Dispose();
        if (error is not null)
            onLobbyError?.Invoke(error);
    }

    /// <summary>Messages leave in order, one at a time.</summary>
    public void SendMessage(LobbyStreamingClientMessage message) => outgoing.Writer.TryWrite(message);

    public void Dispose()
    {
        cancellation.Cancel();
        outgoing.Writer.TryComplete();
    }

    /// <returns>Why the room is closed to this player; null when it has served its purpose.</returns>
    async Task<LobbyError?> Talk()
    {
        try
        {
            using var call = Server.calls.matchmaking.Lobby(new Metadata { { "playerId", $"{playerId}" } }, cancellationToken: cancellation.Token);
            Write(call).Forget();
            while (await call.ResponseStream.MoveNext(cancellation.Token).MayOutliveUs() && !cancellation.IsCancellationRequested)
            {
                var message = call.ResponseStream.Current;
                if (message.Error is { Code: not Code.StartMatchFailed } error)
                    return error;
                hasMatch |= message.StartMatch is not null;
                Tell(message);
            }
            return hasMatch ? null : new LobbyError { Code = Code.Closed };
        }
        catch (Exception) when (cancellation.IsCancellationRequested)
        {
            return null;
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
            // The writer has given up first.
            return new LobbyError();
        }
    }

    async Task Write(AsyncDuplexStreamingCall<LobbyStreamingClientMessage, LobbyStreamingServerMessage> call)
    {
        try
        {
            await foreach (var message in outgoing.Reader.ReadAllAsync(cancellation.Token))
                await call.RequestStream.WriteAsync(message, cancellation.Token);
        }
        catch (Exception e) when (e is RpcException or InvalidOperationException or OperationCanceledException)
        {
            // Ends the reading too: without his commands the player is not in the room.
            call.Dispose();
        }
    }

    // A screen that fails doesn't put the player out of the room.
    void Tell(LobbyStreamingServerMessage message)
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
