namespace Hollin.Screens;

/// <summary>Lets the player choose one of several entries from a list that opens when it is pressed.</summary>
public class DropDown : Button
{
    IReadOnlyList<Caption> entries = [];
    DropDownScreen? list;

    public DropDown()
    {
        (MinWidth, Align, Radius) = (260, Place.Left, 12);
        TextStyle = Theme.Body;
        Padding = new Edges(22, 10, 56, 16);
        Pressed = Open;
    }

    public IReadOnlyList<Caption> Entries
    {
        get => entries;
        set
        {
            entries = value;
            Selected = Selected < value.Count ? Selected : -1;
            Text = Selected < 0 ? Placeholder : value[Selected];
        }
    }

    /// <summary>Shown when nothing is selected.</summary>
    public Caption Placeholder
    {
        get;
        init
        {
            field = value;
            Entries = entries;
        }
    }

    /// <summary>Index of the selected entry, or -1 for none.</summary>
    public int Selected { get; private set; } = -1;

    /// <summary>Runs each time an entry is selected, even if it was selected before.</summary>
    public Action<int>? Changed { get; set; }

    /// <summary>Negative indices are ignored.</summary>
    public void Select(int index, bool silently = false)
    {
        if (index < 0 || index >= entries.Count)
            return;
        Selected = index;
        Text = entries[index];
        if (!silently)
            Changed?.Invoke(index);
    }

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        painter.Icon("ChevronDown", new Rect(Size.x - 46, (Size.y - 36) / 2 - 3, 32, 32), Theme.Bone.WithAlpha(IsUsable ? 0.8f : 0.4f));
    }

    protected override void OnHideBegin()
    {
        base.OnHideBegin();
        list?.Hide();
    }

    void Open() => ScreenStack.current.Show(list = new DropDownScreen(this));
}

/// <summary>The open list of a drop-down. It opens above or below, where there is more room.</summary>
sealed class DropDownScreen : Screen
{
    const float rowHeight = 58;

    readonly Part panel;

    public DropDownScreen(DropDown owner)
    {
        Level = ScreenLevel.Popup;
        TakesFocus = false;
        AllowsSeveral = true;
        Transition = new Transition(Theme.CardTime);
        TakesPointer = true;
        var area = owner.ScreenBounds;
        float canvas = ScreenStack.current.CanvasSize.y,
            below = canvas - area.yMax,
            wanted = owner.Entries.Count * rowHeight + 16;
        bool opensUp = below < wanted && area.y > below;
        float height = math.min(wanted, (opensUp ? area.y : below) - 20);
        ScrollView list;
        Add(
            panel = new Part
            {
                Background = Theme.Glass(Theme.TileRadius, 0.98f),
                Padding = 8,
                Width = math.max(area.width, 200),
                Height = height,
                Offset = new float2(area.x, opensUp ? area.y - height - 6 : area.yMax + 6),
                Children = [list = new ScrollView(new Column { Children = [.. owner.Entries.Select((entry, i) => Row(owner, entry, i))] })],
            }
        );
        Selected = list.Content!.Children.ElementAtOrDefault(owner.Selected);
        List = list;
    }

    Part? Selected { get; }
    ScrollView List { get; }

    Button Row(DropDown owner, Caption entry, int index) =>
        new(entry)
        {
            Style = null,
            TextStyle = Theme.Body with { Color = index == owner.Selected ? Theme.Amber : Theme.Bone },
            Align = Place.Left,
            Padding = new Edges(16, 6),
            MinHeight = rowHeight,
            Height = rowHeight,
            Width = Length.Fill,
            Radius = 10,
            Pressed = () =>
            {
                Hide();
                owner.Select(index);
            },
        };

    protected override void OnLayoutReady()
    {
        if (Selected != null)
            List.Reveal(Selected, smoothly: false);
    }

    protected internal override bool OnPointerDown(Pointer pointer)
    {
        if (!panel.Area.Contains(pointer.PositionIn(panel)))
            Hide();
        return true;
    }

    protected internal override bool OnBack()
    {
        Hide();
        return true;
    }
}
