using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>The tasks, and a warning if the player lacks minted cards to take part.</summary>
sealed class BountyBoardTasksComponent : Part
{
    /// <summary>Painted by the screen while tasks are loading: it costs most of a frame.</summary>
    public static readonly Look wall = LookPaint
        .Wall(wood: Color.Hex("5E4A4C"))
        .With(
            new Look(
                static (p, area) =>
                {
                    foreach (float x in (ReadOnlySpan<float>)[area.x + 20, area.xMax - 20])
                        p.Fill(
                            area,
                            Brush.Radial(
                                new float2(x, area.y + 60),
                                620,
                                Color.Hex("FFD08A").WithAlpha(0.55f),
                                Theme.Amber.WithAlpha(0.2f),
                                Theme.Amber.WithAlpha(0)
                            )
                        );
                }
            )
        );

    readonly ListPart<BountyBoardTaskComponent> tasks = new(static () => new BountyBoardTaskComponent()) { Arrangement = Arrangement.Grid(2), Gap = 40 };
    readonly ScrollView content;
    readonly Label warningText = new() { Width = Length.Fill };
    readonly Part warning;
    readonly Button toMinted = new();

    public BountyBoardTasksComponent()
    {
        Width = Length.Fill;
        Height = Length.Fill;
        Arrangement = Arrangement.Column;
        Padding = new Edges(0, 14);
        Children =
        [
            warning = new Row
            {
                Width = Length.Fill,
                Margin = new Edges(46, 26, 46, 0),
                Padding = new Edges(24, 12),
                Gap = 18,
                Background = Theme.Tile,
                IsHiddenByDefault = true,
                Children = [new Icon("Alert", 34, Theme.Warning), warningText, toMinted],
            },
            content = new ScrollView(tasks) { Padding = new Edges(46, 36) },
        ];
    }

    public void SetData(BountyBoardSeason season, bool isFirstOpen)
    {
        var board = Metagame.quests.bountyBoard;
        warning.IsShown = !board.HasRequiredNFTAmount(season) && !ServerConfigs.IsOnReview() && ServerConfigs.IsBountyBoardEnabled();
        warningText.Text = Texts.BountyWarning.With(Metagame.inventory.cards.Value?.Count(static card => card.data.IsNft) ?? 0, season.requiredNfts);
        ShowWayToMintedCards();
        var ordered = Order(season.tasks);
        BountyBoard.SortAndStoreTasksPositions(ordered);
        int first = ordered.FindIndex(static task => !task.Completed);
        tasks.SetItems(ordered.Count, (item, index) => item.SetInfo(season, ordered[index], isNext: index == first));
        if (isFirstOpen)
            content.MoveTo(float2.zero);
    }

    /// <summary>Open ones first, easy ones before hard ones.</summary>
    public static List<QuestTask> Order(IEnumerable<QuestTask> tasks)
    {
        var board = Metagame.quests.bountyBoard;
        return
        [
            .. tasks
                .Select(task => (task, config: board.GetBountyBoardTaskConfig(task.ConfigTaskId, out var found) ? found : null))
                .OrderBy(static entry => entry.task.Completed)
                .ThenBy(static entry => entry.config == null ? 2 : (int)entry.config.TaskLevel)
                .ThenBy(static entry => entry.config is { TaskLevel: BountyBoardTaskLevel.Basic } ? entry.config.Id : 0)
                .Select(static entry => entry.task),
        ];
    }

    // Links to the web market, or else to the game's shop.
    void ShowWayToMintedCards()
    {
        string market = NetworkConfig.instance.corvaneMarketUrl;
        toMinted.IsShown = market.Length > 0 || ShopCatalogScreen.Sells(RewardType.ChestBigNft);
        toMinted.Text = market.Length > 0 ? Texts.BountyToMarket : Texts.BountyToShop;
        toMinted.Pressed = () =>
        {
            if (market.Length == 0)
                ShopCatalogScreen.Show(RewardType.ChestBigNft);
            else if (!Engine.current.OpenAddress(market))
                PopupHintScreen.Show(Texts.CommonNoAddress);
        };
    }
}
