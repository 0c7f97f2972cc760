using Backend.Accounts;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Rules;

/// <summary>What is told to one player, among the news for everybody. It waits for him, however long he stays away.</summary>
internal static class News
{
    // Devices remember what was read, whoever has played on them.
    const long MostOfAPlayer = 1_000_000_000;

    static readonly TimeSpan Lifetime = TimeSpan.FromDays(7);

    /// <summary>It opens by itself, and shows what the player has been given.</summary>
    public static void Tell(PlayerState player, string header, string text, IEnumerable<RewardProto> rewards, string screen = "")
    {
        var news = Add(player, header, text, screen);
        news.FirstShow = true;
        news.Rewards.AddRange(rewards);
    }

    /// <summary>To be read again: a screen has told it already. The button leads to a screen of the game.</summary>
    public static void Note(PlayerState player, string header, string text, string screen) => Add(player, header, text, screen);

    /// <summary>A reward that he takes when he has read why he gets it.</summary>
    public static void Give(PlayerState player, int rewardId, string text)
    {
        var news = Add(player, "News.GiftHeader", text);
        news.FirstShow = true;
        news.Buttons.Add(new AnnouncementButton { ButtonId = 1, Type = AnnouncementButtonType.Collect });
        player.Gifts[news.Id] = rewardId;
    }

    /// <summary>The gift has been taken, and the news with it.</summary>
    public static void Close(PlayerState player, long id)
    {
        player.Gifts.Remove(id);
        player.News.Remove(player.News.First(news => news.Id == id));
    }

    /// <summary>The player is here, and can read them: now their week begins. Gifts stay until they are taken.</summary>
    public static void Deliver(PlayerState player, DateTime now)
    {
        // Gifts once stayed among them when they had been taken.
        foreach (long taken in player.ClaimedAnnouncements.Where(player.Gifts.ContainsKey).ToList())
            Close(player, taken);
        foreach (var news in player.News.ToList())
        {
            if (player.Gifts.ContainsKey(news.Id))
                (news.HasEndTime, news.EndTime) = (false, null);
            else if (!news.HasEndTime)
                (news.HasEndTime, news.EndTime) = (true, Timestamp.FromDateTime(now + Lifetime));
            else if (news.EndTime?.ToDateTime() <= now)
                player.News.Remove(news);
        }
    }

    static Announcement Add(PlayerState player, string header, string text, string screen = "")
    {
        var news = new Announcement
        {
            Id = player.Profile.Base.Id * MostOfAPlayer + ++player.LastItem,
            Header = header,
            Description = text,
            Type = AnnouncementType.Personal,
        };
        if (screen.Length > 0)
            news.Buttons.Add(
                new AnnouncementButton
                {
                    ButtonId = 1,
                    Type = AnnouncementButtonType.GameScreen,
                    Value = screen,
                }
            );
        player.News.Add(news);
        return news;
    }
}
