using Cindermoor.Interop;

namespace Orrery.Meta.Tests;

/// <summary>Describes a player's holdings and boards as text, for comparison.</summary>
static class Figures
{
    public static string OnServer(GetAllResponse server, Token tokens) =>
        Describe(
            server.Currencies.Currencies,
            server.Cards.Cards,
            server.Shards.Shards,
            server.Decks.Decks[0],
            server.Skins.Skins,
            server.CurrentQuests.Quests,
            tokens
        );

    /// <summary>The client's, in the same format.</summary>
    public static string Shown()
    {
        var (inventory, quests) = (Metagame.inventory, Metagame.quests);
        return Describe(
            [inventory.wallet.gold.Value, inventory.wallet.essence.Value, inventory.wallet.veskShard.Value],
            inventory.cards.Value!.Select(card => card.data),
            inventory.shards.Value!,
            inventory.deck.Value!.data,
            inventory.skins.Value!.Select(skin => skin.data),
            [
                .. new[]
                {
                    quests.trophyRoad.state.Value,
                    quests.battlePass.GetCurrentSeason()?.state.Value,
                    quests.marathon.GetCurrentSeason()?.state.Value,
                    quests.newbiesBoard.state.Value,
                    quests.bountyBoard.GetCurrentSeason()?.state.Value,
                }.OfType<QuestState>(),
            ],
            Metagame.tokens.wallet.cmToken.Value
        );
    }

    static string Describe(
        IEnumerable<Currency> currencies,
        IEnumerable<Cindermoor.Interop.Card> cards,
        IEnumerable<Shard> shards,
        Cindermoor.Interop.Deck deck,
        IEnumerable<Cindermoor.Interop.CardSkin> skins,
        IEnumerable<QuestState> quests,
        Token? tokens
    ) =>
        string.Join(
            '\n',
            [
                .. Sorted(currencies),
                .. Sorted(cards),
                .. Sorted(shards.Where(shard => shard.Amount > 0)),
                .. Sorted(deck.Slots),
                .. Sorted(skins),
                .. Sorted(quests),
                $"{tokens}",
            ]
        );

    static IEnumerable<string> Sorted<T>(IEnumerable<T> items) => items.Select(item => item!.ToString()!).Order(StringComparer.Ordinal);
}
