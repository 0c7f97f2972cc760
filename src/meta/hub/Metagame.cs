namespace Orrery.Meta;

/// <summary>
/// Everything that the player has and does outside of battles. Each load makes new services, so that nothing of the last
/// player is left in them. Main thread only.
/// </summary>
public static partial class Metagame
{
    public static Profile profile => Current<Profile>.service;
    public static Inventory inventory => Current<Inventory>.service;
    public static CustomInventory customInventory => Current<CustomInventory>.service;
    public static Quests quests => Current<Quests>.service;
    public static News news => Current<News>.service;
    public static Leaderboards leaderboards => Current<Leaderboards>.service;
    public static Expeditions expeditions => Current<Expeditions>.service;
    public static Rewards rewards => Current<Rewards>.service;
    public static TutorialState tutorialState => Current<TutorialState>.service;
    public static Tokens tokens => Current<Tokens>.service;
    public static RankUp rankUp => Current<RankUp>.service;
    public static Shop shop => Current<Shop>.service;
    public static Castles castles => Current<Castles>.service;
    public static Marketing marketing => Current<Marketing>.service;
    public static TokenChangeRate tokenChangeRate => Current<TokenChangeRate>.service;
    public static PrivateBattles privateBattles => Current<PrivateBattles>.service;

    /// <summary>The current battle's match; 0, or -1 in a battle on this machine alone, outside of matches.</summary>
    public static long matchId { get; set; }

    /// <summary>The private room whose battle was started last, to which the player comes back.</summary>
    public static string? privateRoomCode { get; set; }

    static IMetagameService[] services = [];
    static Refetch refresh = new(FetchHoldings);
    static IDisposable? clock;
    static int lostAnswers, madeGood;

    /// <summary>Loads all services, one after another. A failure takes back what was loaded and goes on to the caller.</summary>
    public static async Task OnGameLoad()
    {
        services = CreateServices();
        (matchId, privateRoomCode) = (0, null);
        (refresh, seasonWatch) = (new Refetch(FetchHoldings), new Refetch(FetchSeasons));
        madeGood = lostAnswers;
        await FillCache();
        seasonsEnd = FindSeasonsEnd(Server.now);
        int loaded = 0;
        try
        {
            for (; loaded < services.Length; loaded++)
                await services[loaded].OnGameLoad();
        }
        catch
        {
            // Also the one that failed: half of its timers may run.
            for (; loaded >= 0; loaded--)
                await Unload(services[loaded]);
            throw;
        }
        Server.events.holdingsOutdatedEvent += SetOutdated;
        clock = Engine.current.frame.Interval(1, number => Tick(number), unscaled: true);
    }

    public static Task OnGameUnload()
    {
        clock?.Dispose();
        Server.events.holdingsOutdatedEvent -= SetOutdated;
        return Task.WhenAll(services.Select(Unload));
    }

    public static void Tick(long tick)
    {
        foreach (var service in services)
        {
            try
            {
                service.Tick(tick);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        refresh.Check(madeGood != lostAnswers).ForgetCall();
        seasonWatch.Check(seasonsEnd <= Server.now).ForgetCall();
    }

    /// <summary>
    /// Something may have been paid or granted without a word from the server. Fetches the holdings, again and again until it
    /// succeeds.
    /// </summary>
    public static void SetOutdated()
    {
        lostAnswers++;
        refresh.Check(isDue: true).ForgetCall();
    }

    static async Task FetchHoldings()
    {
        int known = lostAnswers;
        await inventory.UpdateFromServerAsync();
        await tokens.UpdateFromServerAsync();
        await profile.UpdateProfileFromServerAsync();
        await quests.UpdateFromServerAsync(seasonChanged: false);
        await quests.trophyRoad.RefillTrophyPoolAsync();
        await customInventory.UpdateFromServerAsyncIfNeeded();
        await leaderboards.UpdateLeaderboardStatus();
        await castles.UpdateCastlesFromServerAsync(default);
        await expeditions.UpdateFromServerAsync();
        await rankUp.UpdateFromServerAsync();
        await shop.UpdateCoupons();
        await shop.UpdateShopLimits();
        // Its pictures may take long.
        news.UpdateFromServerAsync().ForgetCall();
        madeGood = known;
    }

    static async Task Unload(IMetagameService service)
    {
        try
        {
            await service.OnGameUnload();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    /// <summary>In the order in which they load, and tick.</summary>
    static IMetagameService[] CreateServices() =>
    [
        Renew<Profile>(), Renew<Inventory>(), Renew<CustomInventory>(), Renew<Quests>(), Renew<News>(), Renew<Leaderboards>(), Renew<Expeditions>(), Renew<Rewards>(),
        Renew<TutorialState>(), Renew<Tokens>(), Renew<RankUp>(), Renew<Shop>(), Renew<Castles>(), Renew<Marketing>(), Renew<TokenChangeRate>(), Renew<PrivateBattles>(),
    ];

    static T Renew<T>() where T : IMetagameService, new() => Current<T>.service = new T();

    static class Current<T> where T : IMetagameService, new()
    {
        public static T service { get; set; } = new();
    }
}
