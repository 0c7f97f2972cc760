using System.Net;
using Backend.Accounts;
using Backend.Hosting;
using Microsoft.Extensions.Logging.Abstractions;

namespace Backend.Tests;

public sealed class OperatorTests
{
    [Fact]
    public async Task ACopyMadeWhileTheServerRunsKnowsItsNewestPlayer()
    {
        await using var backend = await TestBackend.StartAsync();
        using var player = await backend.LoginAsync();
        await player.Profile.ChangeNameAsync(new() { Name = "Newest" });
        string copy = Path.Combine(backend.Data, "copy");

        Backup.Create(backend.Data, copy);
        using (var store = new AccountStore(copy))
            Assert.Equal("Newest", store.LoadPlayer(1)!.Profile.Base.Name);
        Assert.Throws<IOException>(() => Backup.Create(backend.Data, copy));
    }

    [Fact]
    public void ANeighbourOfManyNewPlayersWaitsAndNobodyElse()
    {
        var clock = new HeldClock();
        var options = new LocalBackendOptions
        {
            ContentFolder = "",
            DataFolder = "",
            NewPlayersPerHour = 2,
        };
        var limit = new NewcomerLimit(options, clock, NullLogger<NewcomerLimit>.Instance);
        (string From, bool IsIn)[] newcomers =
        [
            ("10.0.0.1", true),
            ("10.0.0.1", true),
            ("10.0.0.1", false),
            ("10.0.0.2", true),
            ("2001:db8:0:1::1", true),
            ("2001:db8:0:1::2", true),
            ("2001:db8:0:1::3", false),
            ("2001:db8:0:2::3", true),
            ("127.0.0.1", true),
            ("127.0.0.1", true),
            ("127.0.0.1", true),
        ];
        Assert.All(newcomers, newcomer => Assert.Equal(newcomer.IsIn, limit.TryAdd(IPAddress.Parse(newcomer.From))));
        clock.Advance(TimeSpan.FromHours(1));
        Assert.True(limit.TryAdd(IPAddress.Parse("10.0.0.1")));
    }
}
