using System.Net.Http.Json;
using Cindermoor.Interop.EntryPoint.V1;
using Cindermoor.Interop.Identity;
using Cindermoor.Interop.Transport;
using Grpc.Core;
using Grpc.Net.Client;
using Code = Cindermoor.Interop.LobbyError.Types.LobbyErrorCode;

namespace Orrery.Meta.Tests;

public sealed class PrivateBattleTests : IDisposable
{
    readonly TestGame game = new();
    readonly PrivateBattles room = Metagame.privateBattles;
    readonly List<Code> errors = [];
    int failedStarts;
    MatchInfo? match;

    public PrivateBattleTests()
    {
        room.onLobbyError += RecordError;
        room.onStartMatchFailed += RecordFailedStart;
        room.onMatchStarted += RecordMatch;
    }

    public void Dispose()
    {
        room.onLobbyError -= RecordError;
        room.onStartMatchFailed -= RecordFailedStart;
        room.onMatchStarted -= RecordMatch;
        room.lobbyMembers.Value = new LobbyMembers();
        game.Dispose();
    }

    [Fact]
    public void TheHostStartsTheMatchOnceBothAreReady()
    {
        string code = game.Run(room.CreateLobby());
        game.Run(room.CreateAndRunLobby(code, [1]));
        // The first player is the host.
        Assert.True(game.WaitUntil(() => room.lobbyMembers.Value.Members.Count == 1));
        using var other = game.Run(Guest.EnterAsync(game.address, code));
        Assert.True(game.WaitUntil(() => room.lobbyMembers.Value.Members.Count == 2));
        Assert.True(room.CanBeReadyAsHost());
        Assert.False(room.arePlayersReady.Value);

        other.SetReady(true);
        Assert.True(game.WaitUntil(() => room.arePlayersReady.Value));
        room.SetReadyStatus(true);
        Assert.True(room.CanCancelReadyAsHost());
        other.SetReady(false);
        Assert.True(game.WaitUntil(() => !room.lobbyMembers.Value.Members[0].IsReady));
        room.StartMatch();
        Assert.True(game.WaitUntil(() => failedStarts == 1));

        other.SetReady(true);
        Assert.True(game.WaitUntil(() => room.arePlayersReady.Value));
        room.SetReadyStatus(true);
        room.StartMatch();
        Assert.True(game.WaitUntil(() => match != null));
        Assert.Equal((GameMode.Private, 1, 2), (match!.GameMode, match.MapId, match.Players.Count));
        // The room stays open for the next match.
        Assert.True(game.WaitUntil(() => !room.areAllReady.Value));

        // The client's pings keep the room open.
        game.Advance(TimeSpan.FromSeconds(6));
        room.MakeHost(room.lobbyMembers.Value.Members[1]);
        Assert.True(room.CanBeReady());
        Assert.Empty(errors);
    }

    [Fact]
    public void OnlyARoomThatClosesByItselfIsReported()
    {
        game.Run(room.CreateAndRunLobby("NOSUCH", []));
        Assert.True(game.WaitUntil(() => errors.Count > 0));
        Assert.Equal([Code.Closed], errors);

        string code = game.Run(room.CreateLobby());
        using var host = game.Run(Guest.EnterAsync(game.address, code));
        Enter();
        room.LeaveLobby();
        Enter();
        // Entering again replaces the connection.
        Enter();
        Assert.Single(errors);

        host.Kick(Metagame.profile.data.Value!.Base.Id);
        Assert.True(game.WaitUntil(() => errors.Count > 1));
        Assert.Equal([Code.Closed, Code.Closed], errors);

        void Enter()
        {
            room.lobbyMembers.Value = new LobbyMembers();
            game.Run(room.CreateAndRunLobby(code, []));
            Assert.True(game.WaitUntil(() => room.lobbyMembers.Value.Members.Count == 2));
        }
    }

    void RecordError(LobbyError error) => errors.Add(error.Code);

    void RecordFailedStart() => failedStarts++;

    void RecordMatch(LobbyStartMatchResponse started) => match = started.MatchInfo;

    /// <summary>Another player on the same server.</summary>
    sealed class Guest(GrpcChannel channel, AsyncDuplexStreamingCall<LobbyStreamingClientMessage, LobbyStreamingServerMessage> stay) : IDisposable
    {
        public static async Task<Guest> EnterAsync(Uri server, string code)
        {
            using var http = new HttpClient(new SocketsHttpHandler { UseProxy = false });
            var device = new DeviceInfoV2("other", "test", Platform.Linux, null);
            var login = await PostAsync<LoginGuestRequestV2, LoginResponseV2>("login/v2/login_guest", new LoginGuestRequestV2(device));
            var session = await PostAsync<StartSessionRequestV2, StartSessionResponseV2>(
                "session/v2/start_session",
                new StartSessionRequestV2(login.AuthToken, device)
            );
            var channel = BackendChannel.Create(server);
            var stay = new MatchmakingService.MatchmakingServiceClient(channel).Lobby(new Metadata { { "Authorization", session.SessionToken! } });
            await stay.RequestStream.WriteAsync(
                new LobbyStreamingClientMessage
                {
                    JoinRequest = new LobbyJoinRequest
                    {
                        Code = code,
                        ClientVersion = NetworkConfig.instance.GetMatchmakingVersion(),
                        DeckId = 1,
                    },
                }
            );
            Assert.True(await stay.ResponseStream.MoveNext(default));
            return new Guest(channel, stay);

            async Task<TAnswer> PostAsync<TRequest, TAnswer>(string path, TRequest request)
            {
                var answer = await http.PostAsJsonAsync(new Uri(server, path), request, RecordsJson.Default.Options);
                return (await answer.Content.ReadFromJsonAsync<TAnswer>(RecordsJson.Default.Options))!;
            }
        }

        public void SetReady(bool value) => Send(new LobbyStreamingClientMessage { Ready = new LobbySetReady { Value = value } });

        public void Kick(long player) => Send(new LobbyStreamingClientMessage { KickPlayer = new LobbyKickPlayerRequest { PlayerId = player } });

        public void Dispose()
        {
            stay.Dispose();
            channel.Dispose();
        }

        void Send(LobbyStreamingClientMessage message) => stay.RequestStream.WriteAsync(message).Forget();
    }
}
