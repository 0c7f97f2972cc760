using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

public sealed partial class RankUpComponent
{
    readonly Part shardsContainer,
        goldContainer,
        cashbackInfo,
        noCashbackInfo,
        nftBurnWarningInfo,
        priceRow;
    readonly Label shardsDeltaText,
        goldDeltaText,
        textPrice;
    readonly StruckLabel oldRankUpPrice;
    readonly Button rankUpButton,
        approveButton,
        vouchersButton;

    public RankUpComponent()
    {
        Arrangement = Arrangement.Column;
        Width = 440;
        Background = Theme.Panel;
        Padding = new Edges(28, 24, 28, 28);
        Gap = 18;
        Children =
        [
            cashbackInfo = new Label(Texts.RankUpComesBack, Theme.Heading),
            goldContainer = new Row { Gap = 10, Children = [new Icon("CircleMultiple", 30, Theme.Amber), goldDeltaText = new Label(style: Theme.Value)] },
            shardsContainer = new Row { Gap = 10, Children = [new Icon("DiamondStone", 30, Theme.Rarity[3]), shardsDeltaText = new Label(style: Theme.Value)] },
            noCashbackInfo = new Label(Texts.RankUpNothingBack, Theme.Note) { Width = Length.Fill },
            nftBurnWarningInfo = new Row
            {
                Width = Length.Fill,
                Gap = 12,
                Children = [new Icon("Alert", 34, Theme.Warning), new Label(Texts.RankUpMintedWarning) { Width = Length.Fill }],
            },
            vouchersButton = new Button(icon: "TicketPercent")
            {
                Width = Length.Fill,
                TextStyle = Theme.Strong,
                Pressed = static () => ScreenStack.current.Show<LordVouchersInfoScreen>(),
            },
            priceRow = new Row
            {
                Gap = 14,
                Children =
                [
                    new Label(Texts.RankUpPrice, Theme.Heading),
                    oldRankUpPrice = new StruckLabel(Theme.Value with { Color = Theme.Dim }),
                    new Icon("HexagonMultiple", 32, Theme.Rarity[6]),
                    textPrice = new Label(style: Theme.Value with { Size = 34 }),
                ],
            },
            rankUpButton = new Button(Texts.RankUpGo, "ArrowUpBoldHexagonOutline")
            {
                Style = ButtonStyle.Main,
                Width = Length.Fill,
                Height = 100,
                Modules = [new DisableButtonModule { disableHint = Texts.RankUpEmptyPlace }],
                Pressed = () => DoRankUp().Forget(),
            },
            approveButton = new Button(Texts.RankUpApprove)
            {
                Width = Length.Fill,
                Height = 100,
                Pressed = () => GetApprove().Forget(),
            },
        ];
    }
}
