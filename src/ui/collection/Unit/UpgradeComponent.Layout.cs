using Hollin.Screens;

namespace Orrery.UI;

public sealed partial class UpgradeComponent
{
    const float defaultRankUpSize = 400,
        discountRankUpSize = 480,
        buttonHeight = 100;

    readonly Label level,
        fragments,
        maxLevel,
        upgradeText,
        upgradePrice,
        rankUpText,
        rankUpPrice,
        oldRankUpPrice;
    readonly Icon shardIcon,
        upgradeIcon;
    readonly ProgressBar progress;
    readonly Button upgradeLevelButton,
        trainingButton,
        rankUpButton,
        rankUpInfoButton;
    readonly Part upgradeFace,
        discountContainer,
        upgradeButtonsBlock,
        shardsProgressBlock;

    public UpgradeComponent()
    {
        Arrangement = Arrangement.Column;
        Width = Length.Fill;
        Background = Theme.Panel;
        Padding = new Edges(30, 22, 30, 26);
        Gap = 16;
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Gap = 16,
                Children =
                [
                    level = new Label(style: Theme.Title),
                    new Space(),
                    shardsProgressBlock = new Row
                    {
                        Gap = 12,
                        Children =
                        [
                            maxLevel = new Label(style: Theme.Strong),
                            shardIcon = new Icon("DiamondStone", 30),
                            fragments = new Label(style: Theme.Value),
                        ],
                    },
                ],
            },
            progress = new ProgressBar
            {
                Width = Length.Fill,
                Height = 20,
                Color = Theme.Mint,
            },
            upgradeButtonsBlock = new Row
            {
                Width = Length.Fill,
                Gap = 18,
                Children =
                [
                    upgradeLevelButton = new Button
                    {
                        Style = ButtonStyle.Main,
                        Width = Length.Fill,
                        Height = buttonHeight,
                        Pressed = OnClickUpgradeLevel,
                        Modules = [new DisableButtonModule { disableHint = Texts.UnitUpgradeNoShards }, new TutorialButtonTagComponentModule("upgrade")],
                        Children =
                        [
                            upgradeFace = new Row
                            {
                                Gap = 18,
                                Children =
                                [
                                    upgradeText = new Label(Texts.UnitUpgrade, Theme.Title),
                                    upgradeIcon = new Icon("CircleMultiple", 32),
                                    upgradePrice = new Label(style: Theme.Value with { Size = 30 }),
                                ],
                            },
                        ],
                    },
                    trainingButton = new Button(Texts.CardTraining, "Dumbbell")
                    {
                        Width = Length.Fill,
                        Height = buttonHeight,
                        Pressed = OpenTraining,
                    },
                    rankUpButton = new Button
                    {
                        Height = buttonHeight,
                        Modules = [new DisableButtonModule { disableHint = Texts.UnitRankUpMissing }],
                        Pressed = () => RankupConstructorScreen.Show(card!),
                        Children =
                        [
                            new Row
                            {
                                Gap = 14,
                                Children =
                                [
                                    new Icon("ArrowUpBoldHexagonOutline", 34),
                                    rankUpText = new Label(Texts.UnitRankUp, Theme.Heading),
                                    discountContainer = new Row
                                    {
                                        Gap = 8,
                                        Children = [new Icon("TicketPercent", 26, Theme.Amber), oldRankUpPrice = new StruckLabel(Theme.Note)],
                                    },
                                    new Icon("HexagonMultiple", 28, Theme.Rarity[6]),
                                    rankUpPrice = new Label(style: Theme.Value),
                                ],
                            },
                        ],
                    },
                    rankUpInfoButton = new Button(icon: "Information")
                    {
                        Height = buttonHeight,
                        Pressed = () => ScreenStack.current.Show<RankupInfoScreen>(screen => screen.unitBaseType = card!.data.UnitId % 1000),
                    },
                ],
            },
        ];
    }
}
