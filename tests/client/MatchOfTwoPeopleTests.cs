using System.Diagnostics;
using System.Net;
using Backend;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;
using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery;
using Orrery.App;
using Orrery.Gameplay;
using Orrery.Meta;
using Orrery.UI;

namespace Client.Tests;

/// <summary>What only happens when there is another player on the same server.</summary>
public sealed class MatchOfTwoPeopleTests
{
    [Theory]
    [InlineData("127.0.0.1")]
    [InlineData("::1")]
    public void TheirMachinesFindEachOtherByBothKindsOfAddresses(string host)
    {
        using var engine = new Engine();
        AppFiles.Register(engine.assets);
        var data = Directory.CreateTempSubdirectory("server-");
        var options = new LocalBackendOptions
        {
            ContentFolder = Path.Combine(engine.assets.folder, "backend"),
            DataFolder = data.FullName,
            NewPlayer = "practised-player",
            Host = IPAddress.Parse(host),
        };
        var server = engine.RunUntil(LocalBackend.StartAsync(options));
        using OtherClient anna = engine.RunUntil(OtherClient.Login(server.Address, "anna")),
            ben = engine.RunUntil(OtherClient.Login(server.Address, "ben"));
        var matches = engine.RunUntil(Task.WhenAll(FindMatch(anna, GameMode.Public), FindMatch(ben, GameMode.Public)));
        var links = matches.Select((match, i) => TransporterP2P.Create(match, match.Players[i].Profile.Id, new NoServer())!).ToList();
        // Not faster than packets.
        for (var connecting = Task.WhenAll(links.Select(static link => link.Connect(60f))); !connecting.IsCompleted; Thread.Sleep(5))
            engine.RunFrame(0.01f);
        Assert.All(links, static link => Assert.True(link.isDirect));

        links[0].Send([1, 2, 3]);
        byte[]? received = null;
        for (var patience = Stopwatch.StartNew(); received == null && patience.Elapsed.TotalSeconds < 10; Thread.Sleep(1))
            received = links[1].Receive();
        Assert.Equal([1, 2, 3], received);
        links.ForEach(static link => link.Dispose());
        engine.RunUntil(server.DisposeAsync().AsTask());
        data.Delete(recursive: true);
    }

    [Fact]
    public void AComplaintReachesWhoeverRunsTheServer()
    {
        using var game = new PlayedGame();
        game.UntilMainScreen();
        using var other = game.Wait(game.LoginElsewhere("somebody"));
        var match = Meet(game, other);
        using var line = TalkIn(match, other);
        game.Wait(SayHello(line));
        // He says no more, so the match ends without him.
        game.Until(() => game.player.Screens.Focused is FinishMatchScreen { State: PartState.Shown }, "The result");
        // He "has left the battle", or "left within half a minute" as soon as the server tells what that means.
        game.UntilSeen("left");

        game.player.Press("Report");
        game.UntilSeen("Report this player");
        game.player.Press("Cheated");
        game.player.Press("Insulting name");
        game.player.Press("Send");
        game.UntilSeen("Thank you.");
        var command = new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Backend"), ["complaints", "--data", game.serverData])
        {
            RedirectStandardOutput = true,
        };
        using var complaints = Process.Start(command)!;
        Assert.Matches($@"match {match.MatchId} .* about .*: Cheated, BadName\n$", complaints.StandardOutput.ReadToEnd());
    }

    [Fact]
    public void WhoWakesUpTooLateSeesTheEndThatTheOtherOneHasSeen()
    {
        using var game = new PlayedGame();
        game.UntilMainScreen();
        using var other = game.Wait(game.LoginElsewhere("somebody"));
        var match = Meet(game, other);
        using var line = TalkIn(match, other);
        var opponent = new Opponent(line, match);
        // His answers don't wait for this game's frames.
        var talk = Task.Run(opponent.Play);
        game.Until(
            () =>
                Battle.current is { state: Battle.State.Loaded, parameters.type: BattleType.Matchmaking }
                && Worlds.currentWorld.GetState<OrreryState>().playersConnected,
            "The battle"
        );

        game.Sleep(20, opponent.AwaitAnswers);
        game.UntilSeen("Defeat");
        var world = Worlds.currentWorld;
        Assert.True(world.GetFeature<PlayersFeature>()!.GetPlayerEntityByActorId(3 - opponent.number).Has<IsLooser>());
        Assert.Equal(0, world.GetModule<Orrery.Gameplay.NetworkModule>()!.droppedPackets);
        opponent.hasSeenEnd = true;
        game.UntilSeen("The server hasn't heard from you for too long, so the battle ended without you.");
        Assert.True(game.Wait(talk));
    }

    [Fact]
    public void WhoFightsOnAnotherMachineIsAskedBeforeHeLosesThat()
    {
        using var game = new PlayedGame();
        game.UntilMainScreen();
        using var other = game.Wait(game.LoginElsewhere(game.player.Engine.program.deviceId));
        game.UntilSeen("You have been signed out");
        using var line = TalkIn(game.Wait(FindMatch(other, GameMode.Public, MatchmakingMode.WithBot)), other);
        game.Wait(SayHello(line));
        game.player.Press("Continue");
        game.UntilSeen("Play as guest");
        game.player.Press("Play as guest");
        game.UntilSeen("You are in a battle elsewhere.");
        game.player.Press("Play here");
        game.UntilSeen("it is lost");
        game.UntilMainScreen();
    }

    /// <summary>Both look for an opponent, and find each other.</summary>
    static MatchInfo Meet(PlayedGame game, OtherClient other)
    {
        var search = FindMatch(other, Metagame.profile.gameMode.Value);
        game.player.Press("Battle");
        return game.Wait(search);
    }

    static AsyncDuplexStreamingCall<Any, Any> TalkIn(MatchInfo match, OtherClient player) =>
        new BattleService.BattleServiceClient(player.calls).Echo(new Metadata { { "matchId", $"{match.MatchId}" } });

    static async Task<bool> SayHello(AsyncDuplexStreamingCall<Any, Any> line)
    {
        await line.RequestStream.WriteAsync(Any.Pack(new BattlePing()));
        return await line.ResponseStream.MoveNext();
    }

    static async Task<MatchInfo> FindMatch(OtherClient player, GameMode mode, MatchmakingMode against = MatchmakingMode.WithPlayer)
    {
        var request = new MatchmakeRequest
        {
            MatchmakingMode = against,
            GameMode = mode,
            DeckId = 1,
            ClientVersion = NetworkConfig.instance.GetMatchmakingVersion(),
        };
        using var search = new MatchmakingService.MatchmakingServiceClient(player.calls).Matchmake(request);
        while (await search.ResponseStream.MoveNext())
            if (search.ResponseStream.Current is { Status: MatchmakingStatus.Complete } found)
                return found.Match;
        throw new InvalidOperationException("The search has ended without a match.");
    }

    /// <summary>Says every moment that he is there, and ends the battle for a player who is gone.</summary>
    sealed class Opponent(AsyncDuplexStreamingCall<Any, Any> line, MatchInfo match)
    {
        int answers;

        /// <summary>How his calls are marked.</summary>
        public int number { get; } = match.Players[0].Profile.Id == Battle.account.profile.Id ? 2 : 1;
        public volatile bool hasSeenEnd;

        public void AwaitAnswers()
        {
            // The first may have been under way.
            int enough = Volatile.Read(ref answers) + 2;
            Assert.True(SpinWait.SpinUntil(() => Volatile.Read(ref answers) >= enough, TimeSpan.FromSeconds(30)));
        }

        /// <returns>Whether the match has been his.</returns>
        public async Task<bool> Play()
        {
            bool isAlone = false;
            await line.RequestStream.WriteAsync(Any.Pack(new BattlePing()));
            while (await line.ResponseStream.MoveNext())
            {
                var news = line.ResponseStream.Current;
                if (news.TryUnpack(out BattleFinishMatchResponse verdict))
                    return verdict.Results.Any(result => result.Id == match.Players[number - 1].Profile.Id && result.Result == FinishMatchResult.Win);
                isAlone |= news.TryUnpack(out PlayerConnection other) && other.Status == BattleConnectionStatus.Disconnected;
                if (!news.TryUnpack(out BattlePong pong))
                    continue;
                Interlocked.Increment(ref answers);
                if (isAlone)
                    await line.RequestStream.WriteAsync(Any.Pack(DeleteOther((pong.Timestamp - match.Timestamp).ToTimeSpan())));
                isAlone = false;
                await Task.Delay(5);
                // The report is the last word: the server ends the line with its answer.
                await line.RequestStream.WriteAsync(hasSeenEnd ? Any.Pack(Report()) : Any.Pack(new BattlePing()));
            }
            return false;
        }

        BattleSync DeleteOther(TimeSpan time)
        {
            var call = new HistoryEvent
            {
                order = number,
                localOrder = 1,
                tick = (long)(time.TotalSeconds / 0.033),
                objId = 1,
                rpcId = 4,
                storeInHistory = true,
                parameters = [3 - number],
            };
            return new BattleSync { Data = Google.Protobuf.ByteString.CopyFrom(new LoamPackSerializer().Serialize(call)) };
        }

        BattleFinishMatchRequest Report() =>
            new()
            {
                Players =
                {
                    match.Players.Select(
                        (player, i) =>
                            new BattleFinishMatchRequest.Types.PlayerMatchResult
                            {
                                Id = player.Profile.Id,
                                Result = i == number - 1 ? FinishMatchResult.Win : FinishMatchResult.Defeat,
                            }
                    ),
                },
            };
    }

    sealed class NoServer : ITransporter
    {
        public int sender => 0;
        public bool isGuarded => true;

        public bool IsConnected() => false;

        public void Send(byte[] bytes) { }

        public void SendSystem(byte[] bytes) { }

        public byte[]? Receive() => null;
    }
}
