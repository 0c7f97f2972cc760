using Backend.Accounts;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Rules;

/// <summary>What is told to one player, among the news for everybody.</summary>
internal static class News
{
    // Devices remember what was read, whoever has played on them.
    const long MostOfAPlayer = 1_000_000_000;

    static readonly TimeSpan Lifetime = TimeSpan.FromDays(7),
        LifetimeOfGifts = TimeSpan.FromDays(90);

    /// <summary>It opens by itself, and goes after a week.</summary>
    public static void Tell(PlayerState player, string header, string text, DateTime now) => Add(player, header, text, now, Lifetime);

    /// <summary>The same with a button that leads to a screen of the game.</summary>
    public static void Show(PlayerState player, string header, string text, string screen, DateTime now)
    {
        var news = Add(player, header, text, now, Lifetime);
        news.Buttons.Add(
            new AnnouncementButton
            {
                ButtonId = 1,
                Type = AnnouncementButtonType.GameScreen,
                Value = screen,
            }
        );
    }

    /// <summary>A reward that he takes when he has read why he gets it.</summary>
    public static void Give(PlayerState player, int rewardId, string text, DateTime now)
    {
        var news = Add(player, "News.GiftHeader", text, now, LifetimeOfGifts);
        news.Buttons.Add(new AnnouncementButton { ButtonId = 1, Type = AnnouncementButtonType.Collect });
        player.Gifts[news.Id] = rewardId;
    }

    static Announcement Add(PlayerState player, string header, string text, DateTime now, TimeSpan lifetime)
    {
        foreach (var old in player.News.Where(news => news.EndTime.ToDateTime() <= now).ToList())
        {
            player.News.Remove(old);
            player.Gifts.Remove(old.Id);
        }
        var news = new Announcement
        {
            Id = player.Profile.Base.Id * MostOfAPlayer + ++player.LastItem,
            Header = header,
            Description = text,
            Type = AnnouncementType.Personal,
            FirstShow = true,
            HasEndTime = true,
            EndTime = Timestamp.FromDateTime(now + lifetime),
        };
        player.News.Add(news);
        return news;
    }
}
