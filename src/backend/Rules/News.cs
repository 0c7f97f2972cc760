using Backend.Accounts;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Rules;

/// <summary>What is told to one player, among the news for everybody.</summary>
internal static class News
{
    // Devices remember what was read, whoever has played on them.
    const long MostOfAPlayer = 1_000_000_000;

    static readonly TimeSpan Lifetime = TimeSpan.FromDays(7);

    /// <summary>It opens by itself, and goes after a week.</summary>
    public static void Tell(PlayerState player, string header, string text, DateTime now)
    {
        foreach (var old in player.News.Where(news => news.EndTime.ToDateTime() <= now).ToList())
            player.News.Remove(old);
        player.News.Add(
            new Announcement
            {
                Id = player.Profile.Base.Id * MostOfAPlayer + ++player.LastItem,
                Header = header,
                Description = text,
                Type = AnnouncementType.Personal,
                FirstShow = true,
                HasEndTime = true,
                EndTime = Timestamp.FromDateTime(now + Lifetime),
            }
        );
    }
}
