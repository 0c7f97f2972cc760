using System.Collections.Frozen;
using System.Security.Cryptography;
using Backend.Accounts;
using Cindermoor.Interop;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Configuration;

/// <summary>The configuration as it holds at one moment, with the look-ups that the rules need.</summary>
internal sealed class GameConfig
{
    public ConfigDbProto Tables { get; }
    public ConfigDbHeaderProto Header { get; }
    public ServerSettings Server { get; }
    public PlayerState NewPlayer { get; }
    public DateTime ValidUntil { get; }

    private readonly FrozenDictionary<int, UnitConfigProto> units;
    private readonly FrozenDictionary<int, DeckSlotConfigProto> slots;
    private readonly FrozenDictionary<int, RewardConfigProto> rewards;

    public GameConfig(Content content, DateTime now)
    {
        (Tables, ValidUntil) = SeasonCalendar.At(content.Tables, now);
        Server = content.Server;
        NewPlayer = content.NewPlayer;
        units = Tables.Units.Units.ToFrozenDictionary(unit => unit.Id);
        slots = Tables.Units.DeckSlots.ToFrozenDictionary(slot => slot.SlotId);
        rewards = Tables.Rewards.Rewards.ToFrozenDictionary(reward => reward.Id);

        // Clients keep their copy for as long as the header stays the same, so it is made from the content itself.
        Header = new ConfigDbHeaderProto
        {
            Prefix = "local",
            Version = Convert.ToHexString(SHA256.HashData(Tables.ToByteArray()).AsSpan(0, 8)),
            LastModified = Timestamp.FromDateTime(DateTime.UnixEpoch),
        };
        Tables.Header = Header;
    }

    public UnitConfigProto? Unit(int id) => units.GetValueOrDefault(id);
    public DeckSlotConfigProto? Slot(int id) => slots.GetValueOrDefault(id);
    public RewardConfigProto? Reward(int id) => rewards.GetValueOrDefault(id);

    /// <summary>The league that a rating reaches from below.</summary>
    public int LeagueAt(int rating) =>
        Tables.Leagues.Leagues.LastOrDefault(league => league.UpgradeRating <= rating)?.League ?? 1;

    /// <summary>What the next level of a card costs, or nothing when it has reached the highest one.</summary>
    public CardUpgradeConfigProto? NextLevel(Card card) =>
        Tables.Upgrades.Upgrades.FirstOrDefault(row => row.Level == card.Level + 1 && row.MaxLevelForRarity <= card.Rarity);

    public string? Setting(string name) => Tables.Settings.Settings.FirstOrDefault(setting => setting.Name == name)?.Value;
}
