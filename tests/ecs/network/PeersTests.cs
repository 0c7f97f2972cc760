namespace Loam.ECS.Tests.Network;

public sealed class PeersTests(ITestOutputHelper output)
{
    static readonly LinkQuality bad = new()
    {
        delay = 2,
        jitter = 6,
        loss = 0.25f,
        resendAfter = 4,
    };
    static readonly LinkQuality awful = new()
    {
        delay = 3,
        jitter = 12,
        loss = 0.5f,
        resendAfter = 6,
    };

    public static TheoryData<int, LinkQuality, int> links =>
        new()
        {
            { 2, bad, 3000 },
            { 4, awful, 2000 },
            { 8, bad, 2000 },
        };

    [Theory]
    [MemberData(nameof(links))]
    public void AllPeersEndWithTheSameState(int players, LinkQuality quality, int commands)
    {
        using var quiet = new QuietLog();
        int seed = Environment.GetEnvironmentVariable("SEED") is { } given ? int.Parse(given) : Environment.TickCount;
        output.WriteLine($"SEED={seed} repeats this run.");
        var random = new Random(seed);
        var link = new LocalLink(quality, (uint)seed);
        var peers = Enumerable.Range(1, players).Select(order => new TestPeer(order, players, link.Connect(order))).ToList();
        for (int sent = 0; sent < commands; )
        {
            link.Advance();
            foreach (var peer in peers)
            {
                for (int n = random.Next(5); n > 0; n--, sent++)
                    peer.SendRandomCommand(random);
                // Frames of any length, now and then a long one.
                peer.Frame(random.Next(20) == 0 ? 0.5f : random.NextSingle() * 0.2f);
            }
        }
        Settle(link, peers);

        output.WriteLine($"Tick {peers[0].world.GetCurrentTick()}, rollbacks: {string.Join(", ", peers.Select(peer => peer.rollbacks))}");
        Assert.All(peers, peer => Assert.True(peer.rollbacks > 10));
        Assert.All(peers, peer => Assert.Null(StateComparison.FindDifference(peers[0].world.GetState(), peer.world.GetState())));
        peers.ForEach(static peer => peer.Dispose());
    }

    [Fact]
    public void PeersOutOfSyncRecover()
    {
        var random = new Random(3);
        var link = new LocalLink(new LinkQuality { delay = 1, jitter = 1 }, seed: 5);
        var peers = Enumerable.Range(1, 2).Select(order => new TestPeer(order, players: 2, link.Connect(order), reportsHashes: true)).ToList();
        Play(12f);
        for (int round = 0; round < 6; round++)
        {
            // A rollback for a late command would remove the fault.
            Play(1f, isQuiet: true);
            peers[round % 2].Corrupt();
            Play(3f, isQuiet: true);
            Play(12f);
            // One error from each peer.
            Assert.Equal(2, LoggedErrors.Take().Count(static error => error.Contains("Remote Hash")));
            Settle(link, peers);
            Assert.Null(StateComparison.FindDifference(peers[0].world.GetState(), peers[1].world.GetState()));
        }
        peers.ForEach(static peer => peer.Dispose());

        void Play(float seconds, bool isQuiet = false)
        {
            for (float time = 0f; time < seconds; time += 0.1f)
            {
                link.Advance();
                foreach (var peer in peers)
                {
                    WorldUtilities.SetWorld(peer.world);
                    if (!isQuiet && random.Next(4) == 0)
                        peer.SendRandomCommand(random);
                    peer.Frame(0.1f);
                }
            }
        }
    }

    /// <summary>Lets everything arrive and brings all clocks to the same time.</summary>
    static void Settle(LocalLink link, List<TestPeer> peers)
    {
        double end = peers.Max(static peer => peer.world.GetTimeSinceStart()) + 2.0;
        for (int i = 0; i < 200; i++)
        {
            link.Advance();
            foreach (var peer in peers)
            {
                peer.world.SetTimeSinceStart(end);
                peer.Frame(0.1f);
            }
        }
    }
}
