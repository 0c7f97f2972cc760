using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

public sealed partial class RankupConstructorScreen
{
    readonly ScreenHeader header;
    readonly RarityGlow glow;
    readonly Image clam;
    readonly AvailableRaritiesComponent target;
    readonly MergeCardsGridComponent grid;
    readonly SchemesSwitcherComponent schemes;
    readonly RankUpComponent rankUp;
    readonly Label listTitle;
    readonly CardsListComponent allCards;

    public RankupConstructorScreen()
    {
        CoversAll = true;
        redraw = AddModule(new RedrawModule(UpdateComponents));
        var sides = new Edges(Theme.Margin, 0);
        Children =
        [
            new BackdropView(),
            glow = new RarityGlow(),
            new Column
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Margin = new Edges(0, Theme.Margin, 0, 0),
                Gap = 14,
                Children =
                [
                    header = new ScreenHeader(
                        new HeaderConfig
                        {
                            showTitle = true,
                            titleText = Texts.RankUpTitle,
                            showInfo = true,
                        }
                    )
                    {
                        Margin = sides,
                    },
                    new Row
                    {
                        Width = Length.Fill,
                        Height = Length.Fill,
                        Margin = sides,
                        Gap = 30,
                        Align = Place.TopLeft,
                        Children =
                        [
                            target = new AvailableRaritiesComponent(),
                            new Part
                            {
                                Width = Length.Fill,
                                Height = Length.Fill,
                                Children =
                                [
                                    // The cards hang over its open lid.
                                    clam = new Image
                                    {
                                        IsLayer = true,
                                        Width = Length.Fill,
                                        Height = Length.Fill,
                                        Margin = new Edges(0, 230, 0, 0),
                                    },
                                    grid = new MergeCardsGridComponent { Anchor = Place.Top },
                                    schemes = new SchemesSwitcherComponent { Anchor = Place.Bottom },
                                ],
                            },
                            rankUp = new RankUpComponent { Busy = OnBusy, onRankUpCompleted = OnRankUpCompleted },
                        ],
                    },
                    listTitle = new Label(style: Theme.Heading) { Margin = new Edges(Theme.Margin, 0, Theme.Margin, -12) },
                    new Part
                    {
                        Width = Length.Fill,
                        Height = 282,
                        Children =
                        [
                            allCards = new CardsListComponent
                            {
                                itemsInRow = 1,
                                cardElementWidth = 160,
                                sides = Theme.Margin,
                                makeCard = static () => new CardComponent { states = CardComponent.UsedUp },
                                shown = card => card.SetHighlight(state.IsPicked(card.card!)),
                            },
                        ],
                    },
                ],
            },
        ];
    }

    /// <summary>Light in the new card's colour.</summary>
    sealed class RarityGlow : Part
    {
        public RarityGlow() => (Width, Height, IsLayer) = (Length.Fill, Length.Fill, true);

        public Color Color
        {
            get;
            set => Repaint(ref field, value);
        }

        protected override void OnPaint(IPainter painter) =>
            painter.Fill(Area, Brush.Radial(Area.center - new float2(0, 110), 720, Color.WithAlpha(0.36f), Color.WithAlpha(0)));
    }
}
