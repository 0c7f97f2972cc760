using Backend.Operators;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;
using Code = Cindermoor.Interop.LobbyError.Types.LobbyErrorCode;
using News = Cindermoor.Interop.LobbyStreamingServerMessage.MessageTypeOneofCase;

namespace Backend.Tests;

public sealed class LobbyTests
{
    [Fact]
    public async Task OnlyTheHostArrangesTheRoom()
    {
        await using var party = await Party.MeetAsync();
        var (backend, anna, ben, cleo, code) = party;
        await anna.EnterAsync(code);
        Assert.Equal($"{anna.Id}* left", await anna.SeeRoomAsync());
        await ben.EnterAsync(code.ToLowerInvariant());
        Assert.Equal($"{anna.Id}* left, {ben.Id} right", await ben.SeeRoomAsync());
        await cleo.EnterAsync(code);
        Assert.Equal($"{anna.Id}* left, {ben.Id} right, {cleo.Id}", await cleo.SeeRoomAsync());

        // Others are only shown how the room still is.
        await ben.SendAsync(new() { KickPlayer = new LobbyKickPlayerRequest { PlayerId = anna.Id } });
        await ben.SeeRoomAsync();
        Assert.Equal($"{anna.Id}* left, {ben.Id} right, {cleo.Id}", await ben.SeeRoomAsync());
        // A list would make the host's client answer without end.
        await ben.SendAsync(new() { Ready = new LobbySetReady { Value = true } });
        Assert.Equal(ben.Id, (await cleo.HearAsync()).ReadyChanged.PlayerId);

        await anna.SeatAsync(ben);
        Assert.Equal($"{anna.Id}* right, {ben.Id} left ready, {cleo.Id}", await cleo.SeeRoomAsync());
        await anna.SeatAsync(cleo);
        Assert.Equal($"{anna.Id}* right, {ben.Id}, {cleo.Id} left", await cleo.SeeRoomAsync());

        await anna.SendAsync(new() { BanPlayer = new LobbyBanPlayerRequest { PlayerId = ben.Id } });
        Assert.Equal(ben.Id, (await cleo.HearAsync()).BanPlayer.PlayerId);
        Assert.Equal($"{anna.Id}* right, {cleo.Id} left", await cleo.SeeRoomAsync());
        await ben.EnterAsync(code);
        Assert.Equal(Code.Banned, (await ben.HearAsync()).Error.Code);

        // Her session ends, and with it her stay.
        using var elsewhere = await backend.LoginAsync("anna");
        Assert.Equal($"{cleo.Id}* left", await cleo.SeeRoomAsync());
    }

    [Fact]
    public async Task WhoComesWhileAMatchRunsMayWatchIt()
    {
        await using var party = await Party.MeetAsync();
        var (backend, anna, ben, cleo, code) = party;
        await party.EnterAsync();
        var match = await party.StartMatchAsync();
        anna.Leave();
        using var battle = await TalkAsync(anna);
        backend.Clock.Advance(TimeSpan.FromSeconds(5));
        // One has left it, the other wasn't there when it began.
        using var dora = await Guest.LoginAsync(backend, "dora");
        foreach (var guest in new[] { cleo, dora })
        {
            await guest.EnterAsync(code);
            // Without the address her game would play a match of its own.
            await guest.HearAsync(news => news.LobbyMembersChanged?.RunningMatch is { ServiceUrl: not null } running && running.MatchId == match.MatchId);
            using var watched = await TalkAsync(guest);
        }

        // Nobody fights any more. Who waits for the verdict may well be back in the room.
        var report = new BattleFinishMatchRequest();
        foreach (var (id, result) in new[] { (anna.Id, FinishMatchResult.Win), (ben.Id, FinishMatchResult.Defeat) })
            report.Players.Add(new BattleFinishMatchRequest.Types.PlayerMatchResult { Id = id, Result = result });
        await battle.RequestStream.WriteAsync(Any.Pack(report));
        await battle.RequestStream.WriteAsync(Any.Pack(new BattlePing()));
        Assert.True(await battle.ResponseStream.MoveNext());
        await anna.EnterAsync(code);
        Assert.Null((await anna.HearAsync()).LobbyMembersChanged.RunningMatch);

        async Task<AsyncDuplexStreamingCall<Any, Any>> TalkAsync(Guest guest)
        {
            var line = new BattleService.BattleServiceClient(guest.Calls).Echo(new Metadata { { "matchId", $"{match.MatchId}" } });
            await line.RequestStream.WriteAsync(Any.Pack(new BattlePing()));
            Assert.True(await line.ResponseStream.MoveNext());
            return line;
        }
    }

    [Fact]
    public async Task AfterTheMatchEverybodyFindsHisPlaceAgain()
    {
        await using var party = await Party.MeetAsync();
        var (backend, anna, ben, cleo, code) = party;
        // Late in the evening.
        backend.Clock.Advance(TimeSpan.FromHours(3));
        await party.EnterAsync();
        await anna.SeatAsync(ben);
        await party.StartMatchAsync();
        foreach (var guest in new[] { anna, ben, cleo })
            guest.Leave();
        using var dora = await Guest.LoginAsync(backend, "dora");
        await dora.Client.CreateLobbyAsync(new CreateLobbyRequest { ClientVersion = "1" });

        foreach (var guest in new[] { cleo, ben })
        {
            await guest.EnterAsync(code);
            await guest.SeeRoomAsync();
        }
        await anna.EnterAsync(code);
        Assert.Equal($"{cleo.Id}, {ben.Id} left, {anna.Id}* right", await anna.SeeRoomAsync());

        // Whoever plays leads the room before those who watch.
        await ben.HearAsync(static news => news.LobbyMembersChanged?.Members.Count == 3);
        anna.Dispose();
        await ben.HearAsync(news => news.LobbyMembersChanged?.Members is [{ IsHost: false }, { IsHost: true }] members && members[1].PlayerId == ben.Id);

        // After a meal others have taken no room from them.
        ben.Leave();
        cleo.Leave();
        backend.Clock.Advance(TimeSpan.FromMinutes(1));
        backend.Clock.Advance(TimeSpan.FromMinutes(40));
        using var emil = await Guest.LoginAsync(backend, "emil");
        await emil.Client.CreateLobbyAsync(new CreateLobbyRequest { ClientVersion = "1" });
        await ben.EnterAsync(code);
        Assert.Equal($"{ben.Id}* left", await ben.SeeRoomAsync());
    }

    [Fact]
    public async Task NobodyTakesThePlaceOfWhoFights()
    {
        await using var party = await Party.MeetAsync();
        var (backend, anna, ben, cleo, code) = party;
        await party.EnterAsync();
        await party.StartMatchAsync();
        // Their games load the battle, and never get there.
        anna.Leave();
        ben.Leave();
        await cleo.HearAsync(static news => news.LobbyMembersChanged?.Members is [{ IsHost: true }]);
        await cleo.SeatAsync(cleo);
        Assert.Equal($"{cleo.Id}*", await cleo.SeeRoomAsync());

        for (int seconds = 0; seconds < 60; seconds++)
            backend.Clock.Advance(TimeSpan.FromSeconds(1));
        await cleo.EnterAsync(code);
        await cleo.SeeRoomAsync();
        await cleo.SeatAsync(cleo);
        Assert.Equal($"{cleo.Id}* left", await cleo.SeeRoomAsync());
        await ben.EnterAsync(code);
        Assert.Equal($"{cleo.Id}* left, {ben.Id} right", await ben.SeeRoomAsync());
    }

    [Fact]
    public async Task WhoIsAwayForAMomentKeepsHisPlaceAndTheRoom()
    {
        await using var party = await Party.MeetAsync();
        var (backend, anna, ben, cleo, code) = party;
        await party.EnterAsync();
        anna.Leave();
        Assert.Equal($"{ben.Id}* right, {cleo.Id}", await cleo.SeeRoomAsync());
        await cleo.SeatAsync(cleo);
        Assert.Equal($"{ben.Id}* right, {cleo.Id}", await cleo.SeeRoomAsync());
        await anna.EnterAsync(code);
        Assert.Equal($"{ben.Id} right, {cleo.Id}, {anna.Id}* left", await cleo.SeeRoomAsync());

        // Who stands in for the host needn't wait.
        anna.Leave();
        Assert.Equal($"{ben.Id}* right, {cleo.Id}", await cleo.SeeRoomAsync());
        await ben.SeatAsync(cleo);
        Assert.Equal($"{ben.Id}* right, {cleo.Id} left", await cleo.SeeRoomAsync());
        await anna.EnterAsync(code);
        Assert.Equal($"{ben.Id} right, {cleo.Id} left, {anna.Id}*", await cleo.SeeRoomAsync());

        ben.Leave();
        Assert.Equal($"{cleo.Id} left, {anna.Id}*", await cleo.SeeRoomAsync());
        using (var line = new OperatorLine(backend.Data, backend.Clock))
            await line.AnnounceMaintenanceAsync(TimeSpan.Zero, TimeSpan.FromMinutes(30));
        backend.Clock.Advance(TimeSpan.FromMinutes(29));
        backend.Clock.Advance(TimeSpan.FromMinutes(2));
        using var dora = await Guest.LoginAsync(backend, "dora");
        await dora.EnterAsync(code);
        Assert.DoesNotContain("right", await dora.SeeRoomAsync());
        backend.Clock.Advance(TimeSpan.FromMinutes(2));
        using var emil = await Guest.LoginAsync(backend, "emil");
        await emil.EnterAsync(code);
        Assert.Matches(" (left|right)$", await emil.SeeRoomAsync());
    }

    [Fact]
    public async Task NobodyEntersWithTheWrongCodeVersionOrName()
    {
        await using var backend = await TestBackend.StartAsync();
        using var anna = await Guest.LoginAsync(backend, "anna");
        string code = (await anna.Client.CreateLobbyAsync(new CreateLobbyRequest { ClientVersion = "2" })).Code;
        await anna.EnterAsync(code);
        Assert.Equal(Code.WrongVersion, (await anna.HearAsync()).Error.Code);
        await anna.EnterAsync("NOSUCH");
        Assert.Equal(StatusCode.NotFound, (await Assert.ThrowsAsync<RpcException>(anna.HearAsync)).StatusCode);
        using var asBen = anna.Client.Lobby(new Metadata { { "playerId", $"{anna.Id + 1}" } });
        var refused = await Assert.ThrowsAsync<RpcException>(() => asBen.ResponseStream.MoveNext());
        Assert.Equal(StatusCode.PermissionDenied, refused.StatusCode);
    }

    [Fact]
    public async Task AClassHasRoomAndWhoComesLaterReadsThatItIsFull()
    {
        await using var backend = await TestBackend.StartAsync();
        using var teacher = await Guest.LoginAsync(backend, "teacher");
        string code = (await teacher.Client.CreateLobbyAsync(new CreateLobbyRequest { ClientVersion = "1" })).Code;
        var heard = new List<Code?>();
        var pupils = await Task.WhenAll(Enumerable.Range(0, 33).Select(pupil => Guest.LoginAsync(backend, $"{pupil}")));
        foreach (var pupil in pupils)
        {
            await pupil.EnterAsync(code);
            heard.Add((await pupil.HearAsync()).Error?.Code);
        }
        Assert.Equal([.. Enumerable.Repeat<Code?>(null, 32), Code.Full], heard);
        foreach (var pupil in pupils)
            pupil.Dispose();
    }

    /// <summary>Three players, and the code of the room that Anna has opened for them.</summary>
    sealed record Party(TestBackend Backend, Guest Anna, Guest Ben, Guest Cleo, string Code) : IAsyncDisposable
    {
        public static async Task<Party> MeetAsync()
        {
            var backend = await TestBackend.StartAsync();
            var anna = await Guest.LoginAsync(backend, "anna");
            string code = (await anna.Client.CreateLobbyAsync(new CreateLobbyRequest { ClientVersion = "1" })).Code;
            return new Party(backend, anna, await Guest.LoginAsync(backend, "ben"), await Guest.LoginAsync(backend, "cleo"), code);
        }

        public async Task EnterAsync()
        {
            foreach (var guest in new[] { Anna, Ben, Cleo })
            {
                await guest.EnterAsync(Code);
                await guest.SeeRoomAsync();
            }
        }

        /// <summary>Between Anna and Ben.</summary>
        public async Task<MatchInfo> StartMatchAsync()
        {
            foreach (var player in new[] { Anna, Ben })
                await player.SendAsync(new() { Ready = new LobbySetReady { Value = true } });
            await Anna.HearAsync(news => news.ReadyChanged?.PlayerId == Ben.Id);
            await Anna.SendAsync(new() { StartMatch = new LobbyStartMatchRequest() });
            MatchInfo? match = null;
            foreach (var guest in new[] { Anna, Ben, Cleo })
                await guest.HearAsync(news => (match = news.StartMatch?.MatchInfo) != null);
            return match!;
        }

        public async ValueTask DisposeAsync()
        {
            Cleo.Dispose();
            Ben.Dispose();
            Anna.Dispose();
            await Backend.DisposeAsync();
        }
    }

    sealed class Guest(TestPlayer player, long id) : IDisposable
    {
        AsyncDuplexStreamingCall<LobbyStreamingClientMessage, LobbyStreamingServerMessage>? stay;

        public long Id => id;
        public CallInvoker Calls => player.Calls;
        public MatchmakingService.MatchmakingServiceClient Client { get; } = new(player.Calls);

        public static async Task<Guest> LoginAsync(TestBackend backend, string name)
        {
            var player = await backend.LoginAsync(name);
            return new Guest(player, (await player.Profile.GetCurrentProfileAsync(new())).Base.Id);
        }

        public async Task EnterAsync(string code)
        {
            stay?.Dispose();
            stay = Client.Lobby();
            // Who is refused may hear so before his own words are through. Then writing fails, and listening tells why.
            await Record.ExceptionAsync(() =>
                SendAsync(
                    new()
                    {
                        JoinRequest = new LobbyJoinRequest
                        {
                            Code = code,
                            ClientVersion = "1",
                            DeckId = 1,
                            MapsAvailable = { 1 },
                        },
                    }
                )
            );
        }

        public Task SendAsync(LobbyStreamingClientMessage message) => stay!.RequestStream.WriteAsync(message);

        /// <summary>At the left.</summary>
        public Task SeatAsync(Guest guest) =>
            SendAsync(
                new()
                {
                    ChangeMemberSlot = new LobbyChangeMemberSlot { PlayerId = guest.Id, NewSlot = MatchPlayerSlot.Player1 },
                }
            );

        public async Task<LobbyStreamingServerMessage> HearAsync()
        {
            // One who waits in vain says so, and holds nobody up.
            Assert.True(await stay!.ResponseStream.MoveNext().WaitAsync(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken));
            return stay.ResponseStream.Current;
        }

        public async Task HearAsync(Predicate<LobbyStreamingServerMessage> expected)
        {
            while (!expected(await HearAsync())) { }
        }

        public async Task<string> SeeRoomAsync()
        {
            var news = await HearAsync();
            Assert.Equal(News.LobbyMembersChanged, news.MessageTypeCase);
            return string.Join(
                ", ",
                news.LobbyMembersChanged.Members.Select(member =>
                    member.PlayerId
                    + (member.IsHost ? "*" : "")
                    + member.Slot switch
                    {
                        MatchPlayerSlot.Player1 => " left",
                        MatchPlayerSlot.Player2 => " right",
                        _ => "",
                    }
                    + (member.IsReady ? " ready" : "")
                )
            );
        }

        public void Leave() => stay?.Dispose();

        public void Dispose()
        {
            Leave();
            player.Dispose();
        }
    }
}
