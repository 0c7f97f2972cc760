using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

public sealed partial class PerkRerollConstructorScreen
{
    readonly ScreenHeader header;
    readonly Part glow;
    readonly CardComponent cardComponent;
    readonly ListPart<PerkLockComponent> listPerks;
    readonly Label textLockCounter,
        textDescription;
    readonly ShopItemPriceComponent price;
    readonly Button buttonReroll;
    readonly PerkRerollVariantsComponent perkRerollVariantsComponent;

    public PerkRerollConstructorScreen()
    {
        CoversAll = true;
        redraw = AddModule(new RedrawModule(Redraw));
        Children =
        [
            new BackdropView(),
            glow = new Part { Width = Length.Fill, Height = Length.Fill },
            new Column
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Margin = Theme.Margin,
                Gap = 24,
                Children =
                [
                    header = new ScreenHeader(
                        new HeaderConfig
                        {
                            showTitle = true,
                            titleText = Texts.RerollTitle,
                            showInfo = true,
                            showEssence = true,
                        }
                    ),
                    new Row
                    {
                        Width = Length.Fill,
                        Height = Length.Fill,
                        Gap = 40,
                        Children =
                        [
                            cardComponent = new CardComponent(430)
                            {
                                view = CardComponent.View.Mana | CardComponent.View.Level | CardComponent.View.Counter,
                                TakesPointer = false,
                                IsSelectable = false,
                                Margin = new Edges(60, 0, 30, 0),
                            },
                            new Column
                            {
                                Width = Length.Fill,
                                Gap = 30,
                                Align = Place.Top,
                                Children =
                                [
                                    textDescription = new Label
                                    {
                                        Width = Length.Fill,
                                        Align = Place.Top,
                                        IsBalanced = true,
                                    },
                                    listPerks = new ListPart<PerkLockComponent>(static () => new PerkLockComponent())
                                    {
                                        Arrangement = Arrangement.Flow,
                                        Width = Length.Fill,
                                        Align = Place.Center,
                                        Gap = 26,
                                    },
                                    new Column
                                    {
                                        Width = Length.Fill,
                                        MaxWidth = 780,
                                        Background = Theme.Panel,
                                        Padding = 30,
                                        Gap = 22,
                                        Children =
                                        [
                                            new Row
                                            {
                                                Width = Length.Fill,
                                                Gap = 14,
                                                Children =
                                                [
                                                    textLockCounter = new Label(style: Theme.Heading)
                                                    {
                                                        Width = Length.Fill,
                                                        MaxLines = 1,
                                                        SmallestScale = 0.7f,
                                                    },
                                                    price = new ShopItemPriceComponent(38),
                                                ],
                                            },
                                            buttonReroll = new Button(Texts.RerollGo, "DiceMultiple")
                                            {
                                                Style = ButtonStyle.Main,
                                                Width = Length.Fill,
                                                Height = 110,
                                                TextStyle = Theme.Title,
                                                Modules = [new DisableButtonModule { disableHint = Texts.RerollNoFunds }],
                                                Pressed = () => DoReroll().Forget(),
                                            },
                                        ],
                                    },
                                ],
                            },
                            perkRerollVariantsComponent = new PerkRerollVariantsComponent(),
                        ],
                    },
                ],
            },
        ];
    }
}
