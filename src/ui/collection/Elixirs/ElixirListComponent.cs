using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The player's elixirs on a shelf of driftwood that scrolls sideways.</summary>
public sealed class ElixirListComponent : Part
{
    internal const int itemsInRow = 2;
    internal const float elementWidth = 375,
        boardHeight = 60,
        rowHeight = 300;

    const float margin = 30;

    readonly EndlessList<ElixirListRowComponent> list;
    Action<int>? onClick;

    public ElixirListComponent()
    {
        (Width, Height) = (Length.Fill, rowHeight * itemsInRow + 14);
        Children =
        [
            new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Background = new Look(PaintShelf, 40),
            },
            list = new EndlessList<ElixirListRowComponent>(() => new ElixirListRowComponent(id => onClick?.Invoke(id)), isHorizontal: true)
            {
                Padding = new Edges(margin, 0),
                Reach = 60,
                Anchor = Place.Top,
            },
        ];
    }

    /// <param name="elixirs">In the order in which they are shown.</param>
    /// <param name="newOnClick">Gets the id of the pressed elixir.</param>
    public void SetInfo(IReadOnlyList<Elixir> elixirs, Action<int> newOnClick)
    {
        onClick = newOnClick;
        Elixir[][] rows = [.. elixirs.Chunk(itemsInRow)];
        // On a wide window they stand in the middle of the shelf.
        list.MaxWidth = rows.Length * elementWidth + 2 * margin;
        list.SetItems(rows.Length, elementWidth, (row, index) => row.SetData(index, rows[index]));
    }

    public void ScrollToBeginning() => list.MoveTo(float2.zero);

    static void PaintShelf(IPainter p, Rect area)
    {
        p.Shadow(area.Offset(new float2(0, 10)), 16, Theme.Shade.WithAlpha(0.6f), 24);
        p.Fill(area, Theme.Ink, 16);
        p.Fill(area.Inflate(-4), Brush.Down(area, Color.Hex("33231F"), Color.Hex("241A1C")), 13);
        for (int row = 1; row <= itemsInRow; row++)
            LookPaint.Plank(p, new Rect(-14, 14 + row * rowHeight - boardHeight, area.width + 28, boardHeight), row + 4, LookPaint.Wood);
        LookPaint.Plank(p, new Rect(-8, -12, area.width + 16, 28), 9, LookPaint.Wood);
    }
}

/// <summary>The elixirs of one column.</summary>
public sealed class ElixirListRowComponent : Part
{
    readonly ElixirComponent[] elixirComponents = [.. Enumerable.Range(0, ElixirListComponent.itemsInRow).Select(static _ => new ElixirComponent())];
    int index;

    internal ElixirListRowComponent(Action<int> callback)
    {
        (Arrangement, Padding) = (Arrangement.Column, new Edges(0, 14, 0, 0));
        foreach (var component in elixirComponents)
            component.SetCallback(callback);
        Children = elixirComponents;
    }

    public int GetIndex() => index;

    public void SetData(int newIndex, IReadOnlyList<Elixir> elixirsInRow)
    {
        index = newIndex;
        for (int i = 0; i < elixirComponents.Length; i++)
        {
            elixirComponents[i].IsShown = i < elixirsInRow.Count;
            if (i < elixirsInRow.Count)
                elixirComponents[i].SetData(elixirsInRow[i]);
        }
    }
}

/// <summary>An elixir and its amount. Grey if it's in the deck, or if the player has none.</summary>
public sealed class ElixirComponent : Button
{
    readonly ElixirFlask flask = new(186) { Anchor = Place.Bottom, Offset = new float2(0, -ElixirListComponent.boardHeight + 6) };
    readonly Label amount = new(style: Theme.Value with { Color = LookPaint.Letters }),
        ingredients = new(style: Theme.Value with { Size = 22, Color = LookPaint.Letters });
    readonly Row tag;
    int elixirId;
    Action<int>? callback;

    public ElixirComponent()
    {
        Style = null;
        Padding = 0;
        MinHeight = 0;
        Width = Length.Fill;
        Height = ElixirListComponent.rowHeight;
        Children =
        [
            flask,
            tag = new Row
            {
                Anchor = Place.Bottom,
                Offset = new float2(0, -8),
                Background = LookPaint.Tag,
                Padding = new Edges(18, 6),
                Gap = 14,
                Children = [amount, ingredients],
            },
        ];
        Pressed = () => callback?.Invoke(elixirId);
    }

    public void SetData(Elixir elixir)
    {
        elixirId = elixir.Id;
        int parts = Metagame.inventory.GetIngredientsAmount(elixirId);
        (amount.Text, amount.IsShown) = ($"x{elixir.Amount}", elixir.Amount > 0);
        (ingredients.Text, ingredients.IsShown) = (StringFormatUtils.Progress(parts, Metagame.inventory.ingredientsForElixir), parts > 0);
        tag.IsShown = amount.IsShown || ingredients.IsShown;
        flask.Show(elixirId, isGray: elixir.Amount == 0 || Metagame.inventory.HasElixirInDeck(elixirId));
        Tip = ElixirsConfig.instance.TryGetElixirConfig(elixirId, out var config) ? config.name : default(Caption);
    }

    public void SetCallback(Action<int> newCallback) => callback = newCallback;

    protected override void OnPaintOver(IPainter painter)
    {
        if (IsSelected)
            base.OnPaintOver(painter);
    }
}
