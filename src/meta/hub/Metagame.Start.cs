using Grpc.Core;

namespace Orrery.Meta;

public static partial class Metagame
{
    /// <summary>The game's last step at its start.</summary>
    public static IBootloadable bootloadable { get; } = Bootloadable.Create("Meta Internal", OnGameLoad, OnGameUnload);

    /// <summary>One call in place of ten: the services' first reads find their answers here.</summary>
    static async Task FillCache()
    {
        UnaryCallCache.Clear();
        try
        {
            var all = await Server.calls.bulkData.GetAllAsync(Server.Empty);
            SetCache(all.Currencies);
            SetCache(all.Cards);
            SetCache(all.Shards);
            SetCache(all.Decks);
            SetCache(all.CurrentQuests);
            SetCache(all.PreviousQuests);
            SetCache(all.UserProfile);
            SetCache(all.Announcements);
            SetCache(all.Skins);
            SetCache(all.CardLocks);
        }
        catch (RpcException e)
        {
            Trouble.Report(e, "The services fetch their state one by one");
        }
    }

    static void SetCache<T>(T cache)
        where T : class => UnaryCallCache<T>.SetCache(cache, clearOnCall: true);
}
