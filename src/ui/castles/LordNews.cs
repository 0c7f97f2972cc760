using Cindermoor.Interop;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Which of his lords the player has been told of, and whom he has met in his castle.</summary>
static class LordNews
{
    const string celebrated = "CelebratedLord",
        met = "MetLord";

    /// <summary>Those who serve the player already need no welcome on a machine that hears of them for the first time.</summary>
    public static void Begin()
    {
        foreach (string key in new[] { celebrated, met })
            if (!Metagame.profile.localStorage.HasKey(key) && Metagame.inventory.lords.Value != null)
                Remember(key);
    }

    /// <summary>Somebody has come who wasn't celebrated yet, and now is. Null when nobody has.</summary>
    public static Lord? TakeNewest()
    {
        var newest = NewSince(celebrated).MaxBy(static lord => lord.Id);
        if (newest != null)
            Remember(celebrated);
        return newest;
    }

    public static int CountUnmet() => NewSince(met).Count();

    public static void MeetAll() => Remember(met);

    static IEnumerable<Lord> NewSince(string key)
    {
        int known = Metagame.profile.localStorage.GetData<int>(key);
        return (Metagame.inventory.lords.Value ?? []).Where(lord => lord.Stacked && (int)lord.Id > known);
    }

    static void Remember(string key) =>
        Metagame.profile.localStorage.SetData(key, (int)(Metagame.inventory.lords.Value ?? []).Select(static lord => lord.Id).DefaultIfEmpty().Max());
}
