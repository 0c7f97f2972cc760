using System.Collections.Immutable;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Cindermoor.Interop;

/// <summary>
/// The authored file <c>units.json</c>. It lists each fighter and each perk once, by name, and the message has a row for each of their rarities, and for each
/// perk that suits a fighter.
/// </summary>
sealed class UnitsFile
{
    static readonly Rarity[] cardRarities = [Rarity.Common, Rarity.Basic, Rarity.Uncommon, Rarity.Rare, Rarity.Epic, Rarity.Legendary, Rarity.Mystic];

    /// <summary>The ids of each perk, as in its file under <c>content/perks</c>. The last digit is the rarity.</summary>
    public Dictionary<string, ImmutableArray<int>> Perks { get; set; } = [];

    public Dictionary<string, Fighter> Fighters { get; set; } = [];

    /// <summary>Everything else is written like the message.</summary>
    [JsonExtensionData]
    public Dictionary<string, JsonElement> Others { get; set; } = [];

    /// <param name="TypeId">Its number in <c>content/tables/unit-types.csv</c>.</param>
    /// <param name="Tier">Its row in the deck.</param>
    /// <param name="LeagueUnlock">The league that unlocks it.</param>
    /// <param name="Perks">Those that suit it.</param>
    /// <param name="AvailableForBot">Whether the server's bots may have it.</param>
    [method: JsonConstructor]
    public readonly record struct Fighter(int TypeId, int Tier, int LeagueUnlock, string[] Perks, bool AvailableForBot = true)
    {
        /// <summary>The thousands of a card's id are its rarity.</summary>
        public int CardId(Rarity rarity) => TypeId % 1000 + 1000 * (rarity == Rarity.Basic ? 9 : (int)rarity);
    }

    public static UnitsFile Parse(string json) => JsonSerializer.Deserialize(json, UnitsFileJson.Default.UnitsFile) ?? new();

    public UnitsConfigProto CreateRows() =>
        new()
        {
            Units =
            {
                from fighter in Fighters.Values
                from rarity in cardRarities
                select new UnitConfigProto
                {
                    Id = fighter.CardId(rarity),
                    Tier = fighter.Tier,
                    Rarity = rarity,
                    TypeId = fighter.TypeId,
                    LeagueUnlock = fighter.LeagueUnlock,
                    AvailableForBot = fighter.AvailableForBot,
                },
            },
            UnitPerks =
            {
                from id in Perks.Values.SelectMany(static ids => ids)
                select new UnitPerkConfigProto
                {
                    PerkId = id,
                    PerkTypeId = id / 10,
                    Rarity = (Rarity)(id % 10),
                },
            },
            UnitPerksUnits =
            {
                from fighter in Fighters.Values
                from perk in fighter.Perks
                select new UnitPerkUnitsConfigProto { UnitTypeId = fighter.TypeId, PerkTypeId = Perks[perk].FirstOrDefault() / 10 },
            },
        };
}

[JsonSourceGenerationOptions(JsonSerializerDefaults.Strict, PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase)]
[JsonSerializable(typeof(UnitsFile))]
sealed partial class UnitsFileJson : JsonSerializerContext;
