using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

partial class ShopCardContentComponent
{
    const float width = 1640,
        height = 860,
        pictureWidth = 680;

    readonly RewardViewContainerComponent rewardViewContainer = new(600);
    readonly LeagueTextComponent leagueTextComponent = new(Theme.Heading);
    readonly Label nameTitleText = new(style: Theme.ScreenTitle with { Size = 58 })
    {
        Width = Length.Fill,
        MaxLines = 1,
        SmallestScale = 0.6f,
    };
    readonly Label descriptionText = new(style: Theme.Body with { Size = 28, Color = Theme.Dim }) { Width = Length.Fill, MaxLines = 3 };
    readonly ListPart<ShopItemPriceComponent> itemPrices = new(static () => new ShopItemPriceComponent(38)) { Arrangement = Arrangement.Column, Gap = 8 };
    readonly CouponNoteComponent couponNote = new();
    readonly ShopItemRestrictionInfoComponent shopItemRestrictionInfoComponent = new();
    readonly UnitDropContentComponent unitDropContentComponent = new();
    readonly GoldDropContentComponent goldDropContentComponent = new();
    readonly ShardsDropContentComponent shardsDropContentComponent = new();
    readonly VeskShardsDropContentComponent veskShardsDropContentComponent = new();
    readonly CertainDropContentComponent tokensContent = new("HexagonMultiple", Theme.Rarity[6]),
        fighterShardsContent = new("DiamondStone", Theme.Rarity[3]);
    readonly BattlePassDropContentComponent battlePassDropContentComponent = new();
    readonly ParcelContent parcelContent = new();
    readonly Part[] panels;
    readonly Part leaguePill,
        light;
    readonly Button purchaseButton;
    readonly DisableButtonModule disable;
    Color? lightColor;

    public ShopCardContentComponent()
    {
        Arrangement = Arrangement.Row;
        Width = width;
        Height = height;
        Background = Theme.Panel;
        TakesPointer = true;
        panels =
        [
            unitDropContentComponent,
            goldDropContentComponent,
            shardsDropContentComponent,
            veskShardsDropContentComponent,
            tokensContent,
            fighterShardsContent,
            battlePassDropContentComponent,
            parcelContent,
        ];
        Children =
        [
            light = new Part
            {
                Width = pictureWidth,
                Height = Length.Fill,
                Children =
                [
                    rewardViewContainer,
                    leaguePill = new Row
                    {
                        Anchor = Place.Bottom,
                        Offset = new float2(0, -44),
                        Background = Theme.Pill,
                        Padding = new Edges(26, 12),
                        Children = [leagueTextComponent],
                    },
                ],
            },
            new Column
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Padding = new Edges(40, 44, 48, 44),
                Gap = 26,
                Children =
                [
                    new Row
                    {
                        Width = Length.Fill,
                        Gap = 20,
                        Children = [nameTitleText, new Button(icon: "CloseThick") { Pressed = CloseWindow }],
                    },
                    descriptionText,
                    .. panels,
                    new Space(),
                    shopItemRestrictionInfoComponent,
                    couponNote,
                    new Row
                    {
                        Width = Length.Fill,
                        Gap = 34,
                        Children =
                        [
                            itemPrices,
                            purchaseButton = new Button
                            {
                                Style = ButtonStyle.Main,
                                Width = Length.Fill,
                                Height = 120,
                                TextStyle = Theme.Title with { Size = 46 },
                            },
                        ],
                    },
                ],
            },
        ];
        rewardViewContainer.Anchor = Place.Center;
        disable = purchaseButton.AddModule(new DisableButtonModule { disableHint = Texts.ShopNoFunds });
    }

    void ShowLight(Color color)
    {
        if (lightColor == color)
            return;
        lightColor = color;
        light.Background = new Look((painter, area) => PaintLight(painter, area, color));
    }

    // Rays behind the reward, clipped to the panel.
    static void PaintLight(IPainter painter, Rect area, Color color)
    {
        const int rays = 14;
        const float half = 0.09f,
            reach = 900;
        var middle = area.center;
        painter.Save();
        painter.Clip(area);
        painter.Clip(new Rect(3, 3, area.width + 100, area.height - 6), 23);
        painter.Fill(area, Brush.Radial(middle, 430, color.WithAlpha(0.75f), color.WithAlpha(0.1f)));
        for (int i = 0; i < rays; i++)
        {
            float angle = i * MathF.Tau / rays;
            var ray = new VectorPath()
                .MoveTo(middle.x, middle.y)
                .LineTo(middle.x + MathF.Cos(angle - half) * reach, middle.y + MathF.Sin(angle - half) * reach)
                .LineTo(middle.x + MathF.Cos(angle + half) * reach, middle.y + MathF.Sin(angle + half) * reach)
                .Close();
            painter.Fill(ray, Brush.Radial(middle, 440, Theme.Bone.WithAlpha(0.22f), Theme.Bone.WithAlpha(0)));
        }
        painter.Restore();
        painter.Fill(new Rect(area.xMax - 2, 30, 2, area.height - 60), Theme.Light.WithAlpha(0.18f));
    }
}
