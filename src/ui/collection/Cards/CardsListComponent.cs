using Hollin;
using Hollin.Screens;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>Any number of cards, in columns that scroll sideways.</summary>
public sealed class CardsListComponent : Part
{
    const float gap = 26;

    /// <summary>A list may have a hundred columns.</summary>
    const int columnsPerWheelStep = 3;

    readonly EndlessList<CardListRowComponent> list;
    readonly List<Card[]> rows = [];
    Action<CardComponent>? onClick;

    public CardsListComponent()
    {
        (Width, Height) = (Length.Fill, Length.Fill);
        // Drops and lights reach over the cards' edges.
        Add(
            list = new EndlessList<CardListRowComponent>(MakeRow, isHorizontal: true)
            {
                RowGap = gap,
                Reach = 40,
                Padding = new Edges(24, 42, 24, 16),
            }
        );
    }

    /// <summary>Cards in a column.</summary>
    public int itemsInRow { get; init; } = 2;

    /// <summary>Width of a card where the list is high enough for it.</summary>
    public float cardElementWidth { get; init; } = 206;

    /// <summary>Creates a card. Leaderboard locks only matter where decks are edited.</summary>
    public Func<CardComponent> makeCard { get; init; } = static () => new CardComponent { view = CardComponent.View.All & ~CardComponent.View.LockLbStatus };

    /// <summary>Called for each card that becomes visible, after its data is set.</summary>
    public Action<CardComponent>? shown { get; init; }

    /// <summary>Free space before the first and after the last card, for lists as wide as the window.</summary>
    public float sides
    {
        init => list.Padding = list.Padding with { Left = value, Right = value };
    }

    /// <summary>The cards in sight.</summary>
    public IEnumerable<CardComponent> visibleCards => list.Visible.Values.SelectMany(static row => row.cardComponents).Where(static card => card.IsShown);

    /// <summary>Width of a column, which is that of its cards.</summary>
    public float GetSize(int index) => CardWidth;

    /// <param name="cards">In the order in which they are shown.</param>
    /// <param name="onClick">Gets the pressed card.</param>
    public void SetInfo(IEnumerable<Card> cards, Action<CardComponent> onClick)
    {
        this.onClick = onClick;
        rows.Clear();
        rows.AddRange(cards.Chunk(itemsInRow));
        list.SetItems(rows.Count, GetSize, (row, index) => row.SetData(index, rows[index], CardWidth, shown));
    }

    public void ScrollToBeginning() => list.MoveTo(float2.zero);

    float CardWidth { get; set; } = 206;

    // Cards shrink if the list is too low for a full column.
    protected override void ArrangeContent(Rect room)
    {
        float height = (room.height - list.Padding.Size.y - gap * (itemsInRow - 1)) / itemsInRow;
        float width = math.max(80, math.min(cardElementWidth, height / CardFace.Tallness));
        if (MathF.Abs(width - CardWidth) > 0.5f)
        {
            CardWidth = width;
            list.Refresh();
        }
        list.WheelStep = columnsPerWheelStep * (CardWidth + gap);
        base.ArrangeContent(room);
    }

    CardListRowComponent MakeRow() => new(itemsInRow, gap, makeCard, card => onClick?.Invoke(card));
}

/// <summary>The cards of one column.</summary>
public sealed class CardListRowComponent : Part
{
    int index = -1;
    IReadOnlyList<Card>? oldCardsInRow;

    internal CardListRowComponent(int itemsInRow, float gap, Func<CardComponent> makeCard, Action<CardComponent> callback)
    {
        (Arrangement, Gap) = (Arrangement.Column, gap);
        cardComponents = [.. Enumerable.Range(0, itemsInRow).Select(_ => makeCard())];
        foreach (var card in cardComponents)
            card.Pressed = () => callback(card);
        Children = cardComponents;
    }

    public IReadOnlyList<CardComponent> cardComponents { get; }

    public int GetIndex() => index;

    /// <summary>Only resizes the cards if the list is the same object.</summary>
    public void SetData(int newIndex, IReadOnlyList<Card> cardsInRow, float cardWidth, Action<CardComponent>? shown)
    {
        foreach (var component in cardComponents)
            component.CardWidth = cardWidth;
        if (ReferenceEquals(cardsInRow, oldCardsInRow))
            return;
        (index, oldCardsInRow) = (newIndex, cardsInRow);
        for (int i = 0; i < cardComponents.Count; i++)
        {
            cardComponents[i].IsShown = i < cardsInRow.Count;
            if (i >= cardsInRow.Count)
                continue;
            cardComponents[i].SetData(cardsInRow[i], newInventory: Orrery.Meta.Metagame.inventory);
            shown?.Invoke(cardComponents[i]);
        }
    }

    protected override void OnReturnToPool() => oldCardsInRow = null;
}
