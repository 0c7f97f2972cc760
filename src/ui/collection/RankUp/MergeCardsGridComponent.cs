using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The slots of the chosen recipe. A press removes a card.</summary>
public sealed class MergeCardsGridComponent : Part
{
    readonly ListPart<MergeCardSlot> list;
    readonly ScrollView scrollRect;

    public MergeCardsGridComponent()
    {
        (Width, Height) = (Length.Fill, MergeCardSlot.height + 60);
        Add(
            scrollRect = new ScrollView(
                list = new ListPart<MergeCardSlot>(static () => new MergeCardSlot())
                {
                    Arrangement = Arrangement.Row,
                    Gap = 30,
                    Anchor = Place.Center,
                },
                ScrollAxes.Horizontal
            )
            {
                Padding = new Edges(30, 24),
            }
        );
    }

    public void SetState(RankUpConstructorState state)
    {
        var places = state.cardsPickedForRankUp.Value;
        if (places.Count != list.Count)
            scrollRect.MoveTo(float2.zero);
        list.SetItems(places, (item, place) => item.SetInfo(place, () => state.Toggle(place.card!)));
    }
}

/// <summary>A slot with its card, or with an outline in the colour of the missing rarity.</summary>
public sealed class MergeCardSlot : Part
{
    const float width = 186;

    public const float height = width * CardFace.Tallness;

    readonly CardComponent cardComponent;
    readonly Part emptySlotComponent;
    readonly Label textRarity;
    Rarity rarity;

    public MergeCardSlot()
    {
        (Width, Height) = (width, height);
        Children =
        [
            cardComponent = new CardComponent(width)
            {
                view = CardComponent.View.Mana | CardComponent.View.Level | CardComponent.View.Counter,
                states = CardComponent.UsedUp,
            },
            emptySlotComponent = new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Background = new Look(PaintPlace),
                Children =
                [
                    textRarity = new Label(style: Theme.Heading)
                    {
                        Anchor = Place.Center,
                        MaxLines = 1,
                        SmallestScale = 0.7f,
                        MaxWidth = width - 20,
                    },
                ],
            },
        ];
    }

    /// <param name="slotClickedCallback">Runs when the card in it is pressed.</param>
    public void SetInfo(CardWithRarity place, Action slotClickedCallback)
    {
        rarity = place.rarity;
        (cardComponent.IsShown, emptySlotComponent.IsShown) = (place.card != null, place.card == null);
        (textRarity.Text, textRarity.Color) = (rarity.ToString(), Tone);
        emptySlotComponent.Repaint();
        if (place.card != null)
            cardComponent.SetData(place.card);
        cardComponent.Pressed = slotClickedCallback;
    }

    Color Tone => Theme.Lighter(Theme.Rarity[(int)rarity], 0.2f);

    void PaintPlace(IPainter p, Rect area)
    {
        p.Fill(area, Theme.Ink.WithAlpha(0.5f), 18);
        var edge = area.Inflate(-4);
        p.Outline(
            new VectorPath().MoveTo(edge.x, edge.y).LineTo(edge.xMax, edge.y).LineTo(edge.xMax, edge.yMax).LineTo(edge.x, edge.yMax).Close(),
            Tone,
            4,
            dash: 16
        );
    }
}
