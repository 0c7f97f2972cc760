using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A slot of the elixir deck, as a basalt stump.</summary>
public sealed class ElixirDeckItem : Button
{
    const float width = 460,
        height = 470;

    readonly Part equippedState,
        emptyState;
    readonly ElixirFlask elixirIcon;
    readonly Label elixirAmount,
        slotNumber;
    Action<int>? callback;
    Color? light;
    int elixirId;

    public ElixirDeckItem()
    {
        Style = null;
        Padding = 0;
        MinHeight = 0;
        Width = width;
        Height = height;
        Background = new Look(PaintStump, 8);
        Children =
        [
            equippedState = new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Children =
                [
                    elixirIcon = new ElixirFlask(270) { Anchor = Place.Bottom, Offset = new float2(0, -118) },
                    new Row
                    {
                        Anchor = Place.BottomRight,
                        Offset = new float2(-12, -190),
                        Background = Theme.Pill,
                        Padding = new Edges(20, 9),
                        Children = [elixirAmount = new Label(style: Theme.Value with { Size = 30 })],
                    },
                ],
            },
            emptyState = new Part
            {
                Width = 140,
                Height = 140,
                Anchor = Place.Bottom,
                Offset = new float2(0, -190),
                Background = new Look(PaintEmpty, 4),
            },
            slotNumber = new Label(style: Theme.Title with { Color = LookPaint.Letters })
            {
                Anchor = new float2(0.5f, 1),
                Pivot = Place.Center,
                Offset = new float2(0, -42),
            },
        ];
        Pressed = () => callback?.Invoke(elixirId);
    }

    /// <param name="newCallback">Gets the elixir's id. An empty slot can't be pressed.</param>
    public void SetInfo(ElixirSlot slot, Action<int> newCallback)
    {
        bool isFilled = slot.HasElixir;
        (IsInteractable, callback, elixirId) = (isFilled, newCallback, isFilled ? slot.ElixirId : 0);
        light = isFilled && ElixirsConfig.instance.TryGetElixirConfig(elixirId, out var config) ? config.color : null;
        (equippedState.IsShown, emptyState.IsShown) = (isFilled, !isFilled);
        slotNumber.Text = $"{slot.SlotId + 1}";
        if (isFilled)
        {
            elixirAmount.Text = $"x{Metagame.inventory.GetElixirsAmount(elixirId)}";
            elixirIcon.Show(elixirId, isGray: false);
        }
        Repaint();
    }

    // Only the keyboard selection is painted, not the highlight under the pointer.
    protected override void OnPaintOver(IPainter painter)
    {
        if (IsSelected)
            base.OnPaintOver(painter);
    }

    void PaintStump(IPainter p, Rect area)
    {
        p.Save();
        p.Move(new float2(area.center.x - 280, area.height - 522));
        var column = new VectorPath().MoveTo(130, 400).LineTo(430, 400).LineTo(414, 520).LineTo(146, 520).Close();
        p.Outline(column, Theme.Ink, 7);
        p.Fill(column, Brush.Across(new Rect(130, 0, 300, 1), Color.Hex("8A8398"), Color.Hex("5A5369"), Color.Hex("3C3649")));
        var top = new VectorPath().MoveTo(130, 400).LineTo(190, 366).LineTo(370, 366).LineTo(430, 400).LineTo(370, 436).LineTo(190, 436).Close();
        p.Outline(top, Theme.Ink, 7);
        p.Fill(
            top,
            Brush.Radial(new float2(280, 400), 150, light is { } color ? Color.Lerp(color, Color.white, 0.35f) : Color.Hex("8D8699"), Color.Hex("A49CAC"))
        );
        var plate = new Rect(246, 446, 68, 68);
        p.Fill(plate.Inflate(3), Theme.Ink, 37);
        p.Fill(plate, Brush.Down(plate, Color.Hex("FFD98A"), Color.Hex("C98A2C")), 34);
        p.Restore();
    }

    static void PaintEmpty(IPainter p, Rect area)
    {
        p.Outline(VectorPath.Polygon(area.center, 66, 24), Theme.Dim.WithAlpha(0.7f), 5, 15);
        p.Icon("Plus", area.Inflate(-42), Theme.Dim);
    }
}
