using Hollin.Screens;

namespace Orrery.UI;

public sealed partial class ElixirsDeckScreen
{
    readonly Button unitsButton;
    readonly ListPart<ElixirDeckItem> deck;
    readonly ElixirListComponent elixirList;
    readonly Label emptyText;

    public ElixirsDeckScreen()
    {
        CoversAll = true;
        Children =
        [
            new BackdropView(),
            new Column
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Margin = Theme.Margin,
                Gap = 10,
                Align = Place.Top,
                Children =
                [
                    new ScreenHeader(
                        new HeaderConfig
                        {
                            showTitle = true,
                            titleText = Texts.ElixirsTitle,
                            showInfo = true,
                            showEssence = true,
                        },
                        unitsButton = new Button(Texts.DeckTitle, "CardsPlaying")
                    ),
                    new Part
                    {
                        Width = Length.Fill,
                        Height = Length.Fill,
                        Children =
                        [
                            deck = new ListPart<ElixirDeckItem>(static () => new ElixirDeckItem())
                            {
                                Arrangement = Arrangement.Row,
                                Gap = 20,
                                Anchor = Place.Bottom,
                            },
                        ],
                    },
                    new Part
                    {
                        Width = Length.Fill,
                        Children =
                        [
                            elixirList = new ElixirListComponent(),
                            emptyText = new Label(Texts.ElixirsNone, Theme.Heading)
                            {
                                Anchor = Place.Center,
                                Background = Theme.Pill,
                                Padding = new Edges(34, 14),
                                IsHiddenByDefault = true,
                            },
                        ],
                    },
                ],
            },
        ];
    }
}
