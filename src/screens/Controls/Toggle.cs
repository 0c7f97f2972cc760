namespace Hollin.Screens;

public enum ToggleLook
{
    /// <summary>A box with a check mark.</summary>
    Check,

    /// <summary>A sliding knob.</summary>
    Switch,

    /// <summary>One of several in a strip.</summary>
    Tab,
}

/// <summary>A control that is on or off.</summary>
public class Toggle : Pressable
{
    readonly Label label;
    readonly ToggleLook look;
    bool isOn;

    public Toggle(Caption text = default, ToggleLook look = ToggleLook.Check)
    {
        this.look = look;
        bool isTab = look == ToggleLook.Tab;
        label = new Label("", isTab ? Theme.Heading with { Size = 24 } : Theme.Body) { MaxLines = 1, SmallestScale = 0.7f };
        Text = text;
        MinHeight = isTab ? 50 : 44;
        Align = isTab ? Place.Center : Place.Left;
        Add(label);
        UpdateContent();
    }

    public Caption Text
    {
        get => label.Text;
        set
        {
            label.Text = value;
            Padding = look == ToggleLook.Tab ? new Edges(26, 8) : new Edges((look == ToggleLook.Switch ? 76 : 46) + (value.IsEmpty ? 0 : 14), 4, 0, 4);
        }
    }

    /// <summary>Replaces the usual colours.</summary>
    public Color? TextColor
    {
        get;
        set
        {
            field = value;
            UpdateContent();
        }
    }

    /// <summary>Setting it runs <see cref="Changed"/> and updates the group, like a press.</summary>
    public bool IsOn
    {
        get => isOn;
        set => Set(value);
    }

    /// <summary>Runs each time the toggle is switched on or off.</summary>
    public Action<bool>? Changed { get; set; }

    /// <summary>Only one toggle of the group is on.</summary>
    public ToggleGroup? Group
    {
        get;
        set
        {
            field?.Remove(this);
            field = value;
            value?.Add(this);
        }
    }

    /// <param name="silently">Doesn't run <see cref="Changed"/> or update the group.</param>
    public void Set(bool on, bool silently = false)
    {
        if (on == IsOn || (!on && !silently && Group is { AllowsNone: false } && Group.Selected == this))
            return;
        isOn = on;
        UpdateContent();
        OnSet();
        Repaint();
        if (silently)
            return;
        Group?.OnToggleChanged(this);
        Changed?.Invoke(on);
    }

    public override void Press()
    {
        if (IsUsable)
            Use(() => Set(!IsOn));
    }

    /// <summary>Called each time the toggle is switched on or off, even silently.</summary>
    protected virtual void OnSet() { }

    protected override float Outset => math.max(base.Outset, 18);

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        if (look == ToggleLook.Tab)
            PaintTab(painter);
        else if (look == ToggleLook.Switch)
            PaintSwitch(painter, new Rect(0, (Size.y - 38) / 2, 70, 38));
        else
            PaintBox(painter, new Rect(0, (Size.y - 38) / 2, 38, 38));
        if (IsSelected)
            Theme.PaintSelection(painter, look == ToggleLook.Tab ? Area : new Rect(-3, 0, Size.x + 10, Size.y), 10);
    }

    void PaintTab(IPainter painter)
    {
        if (IsOn)
            painter.Fill(Area, Brush.Down(Area, Color.Hex(IsInteractable ? "3A8490" : "55666C"), Color.Hex(IsInteractable ? "235C69" : "46565C")), 11);
        else if (HoverProgress > 0)
            painter.Fill(Area, Color.white.WithAlpha(0.07f * HoverProgress), 11);
        if (PressProgress > 0)
            painter.Fill(Area, Theme.Shade.WithAlpha(0.25f * PressProgress), 11);
    }

    void PaintBox(IPainter painter, Rect box)
    {
        if (IsBusy)
            return;
        box = box.Inflate(-3 * PressProgress);
        painter.Fill(box, IsOn ? Face : Color.Hex("06121A").WithAlpha(0.8f), 9);
        painter.Outline(box.Inflate(-1), Theme.Light.WithAlpha(0.3f + 0.4f * HoverProgress), 2.5f, 8);
        if (IsOn)
            painter.Icon("CheckBold", box.Inflate(-5), Theme.Ink);
    }

    void PaintSwitch(IPainter painter, Rect track)
    {
        painter.Fill(track, IsOn ? Face : Color.Hex("06121A").WithAlpha(0.8f), 19);
        painter.Outline(track.Inflate(-1), Theme.Light.WithAlpha(0.3f + 0.4f * HoverProgress), 2.5f, 18);
        if (IsBusy)
            return;
        var knob = new Rect(IsOn ? track.xMax - 33 : track.x + 5, track.y + 5, 28, 28).Inflate(-3 * PressProgress);
        painter.Shadow(knob.Offset(new float2(0, 2)), 14, Theme.Shade.WithAlpha(0.5f), 5);
        painter.Fill(knob, IsInteractable ? Theme.Bone : ButtonStyle.Off.Text, 14);
    }

    Color Face => IsInteractable ? Theme.Tide : ButtonStyle.Off.Top;

    private protected override void OnStateSet()
    {
        UpdateContent();
        bool isTab = look == ToggleLook.Tab;
        UpdateSpinner(
            30,
            isTab ? Place.Center : Place.Left,
            new float2(
                isTab ? 0
                    : look == ToggleLook.Switch ? 20
                    : 4,
                0
            ),
            Theme.Bone
        );
        label.Opacity = isTab && IsBusy ? 0 : 1;
    }

    void UpdateContent() =>
        label.Color =
            TextColor
            ?? (
                !IsInteractable ? ButtonStyle.Off.Text
                : look == ToggleLook.Tab && !IsOn ? Theme.Dim
                : Theme.Bone
            );

    public override string ToString() => $"{GetType().Name} \"{Text}\"";
}
