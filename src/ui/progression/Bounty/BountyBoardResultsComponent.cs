using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>Time until new tasks, the expected reward, and the player's points.</summary>
sealed class BountyBoardResultsComponent : Part
{
    const float MIN_TOP_PERCENT = 1;

    // Behind the expected reward.
    static readonly Look light = new(
        static (p, area) => p.Fill(area, Brush.Radial(area.center, 380, Theme.Rarity[6].WithAlpha(0.34f), Theme.Rarity[6].WithAlpha(0)), Theme.PanelRadius)
    );

    readonly ClockComponent timer = new();
    readonly Label expectedRewards = new(style: Theme.Display with { Size = 104 }) { MaxLines = 1, SmallestScale = 0.5f },
        leaderboardPosition = new(style: Theme.Title with { Color = Theme.Amber });
    readonly Label totalRewards = MakeValue(),
        bonusRewards = MakeValue(),
        totalPoints = MakeValue(),
        dailyPoints = MakeValue();
    readonly Image treasure = new()
    {
        Width = 260,
        Height = Length.Fill,
        Fit = ImageFit.Contain,
    };
    readonly Part bonusRewardsLine;

    public BountyBoardResultsComponent()
    {
        Width = 740;
        Height = Length.Fill;
        Arrangement = Arrangement.Column;
        Gap = 30;
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Background = Theme.Panel,
                Padding = new Edges(36, 26),
                Children = [new Label(Texts.BountyNewTasks, Theme.Heading), new Space(), timer],
            },
            new Column
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Background = Theme.Panel.With(light),
                Padding = 36,
                Gap = 18,
                Align = Place.Top,
                Children =
                [
                    new Row
                    {
                        Gap = 14,
                        Children =
                        [
                            new Label(Texts.BountyShare, Theme.Heading),
                            new Button(icon: "Information") { Pressed = static () => PopupHintScreen.Show(Texts.BountyShareHelp) },
                        ],
                    },
                    new Row { Gap = 20, Children = [new Icon("HexagonMultiple", 92, Theme.Rarity[6]), expectedRewards] },
                    leaderboardPosition,
                    treasure,
                    Line(Texts.BountyPool, totalRewards, "HexagonMultiple"),
                    bonusRewardsLine = Line(Texts.BountyBonusPool, bonusRewards, "HexagonMultiple"),
                ],
            },
            new Column
            {
                Width = Length.Fill,
                Background = Theme.Panel,
                Padding = 36,
                Gap = 18,
                Children = [Line(Texts.BountyPoints, totalPoints), Line(Texts.BountyToday, dailyPoints)],
            },
        ];
    }

    public void SetData(BountyBoardSeason season)
    {
        var board = Metagame.quests.bountyBoard;
        int mine = board.totalScore + board.dailyScore;
        totalPoints.Text = StringFormatUtils.Number(mine);
        dailyPoints.Text = StringFormatUtils.Number(board.dailyScore);
        leaderboardPosition.IsShown = mine > 0;
        leaderboardPosition.Text = Texts.BountyPosition.With(TopPercent(mine, board.totalScoreAllPlayers));
        totalRewards.Text = Tokens(season.cmPool);
        bonusRewards.Text = Tokens(board.bonusRewardsPool);
        expectedRewards.Text = $"~{Tokens(board.expectedReward)}";
        bonusRewardsLine.IsShown = TokenHelper.ToEther(board.bonusRewardsPool) > 0;
    }

    /// <summary>The larger the player's share of all points, the closer to 1.</summary>
    public static float TopPercent(int mine, int all) =>
        all <= 0 ? MIN_TOP_PERCENT : MathF.Round(math.max(MIN_TOP_PERCENT, 100f * (1 - math.min(1f, mine / (float)all))));

    protected override void OnInit() => treasure.Load(CardPictures.Load("things/treasure", Theme.Rarity[6]));

    protected override void OnShowBegin() =>
        OwnWhileShown(
            Metagame.quests.bountyBoard.timeTillTheDailyTimerEnds.Subscribe(next =>
            {
                if (next != null)
                    timer.Run(next.triggerTime);
            })
        );

    static string Tokens(TokenValueSerialized amount) => TokenHelper.ToFormattedString(TokenHelper.ToEther(amount), isShortFormat: false);

    static Label MakeValue() => new(style: Theme.Value with { Size = 30 });

    static Row Line(TextRef name, Label value, string icon = "") =>
        new()
        {
            Width = Length.Fill,
            Gap = 12,
            Children =
            [
                new Label(name, Theme.Body with { Color = Theme.Dim }),
                new Space(),
                icon.Length > 0 ? new Icon(icon, 30, Theme.Rarity[6]) : new Space(1),
                value,
            ],
        };
}
