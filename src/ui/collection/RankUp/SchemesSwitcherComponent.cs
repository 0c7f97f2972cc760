using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A dot for each recipe. If there are many, only those at the ends and near the chosen one.</summary>
public sealed class SchemesSwitcherComponent : Part
{
    const int maximumVisibleDotsAmount = 9;

    readonly ListPart<SchemeDotPinComponent> list;
    readonly Button back,
        next;
    RankUpConstructorState? state;

    public SchemesSwitcherComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 12, Place.Left);
        Children =
        [
            back = new Button(icon: "ChevronLeft") { Pressed = () => AddSelectedSchemaIndex(-1) },
            list = new ListPart<SchemeDotPinComponent>(static () => new SchemeDotPinComponent()) { Arrangement = Arrangement.Row, Gap = 12 },
            next = new Button(icon: "ChevronRight") { Pressed = () => AddSelectedSchemaIndex(1) },
        ];
    }

    public void SetState(RankUpConstructorState newState)
    {
        state = newState;
        int total = state.schemas.Count,
            selected = state.selectedRankUpSchemaIndex.Value,
            visible = Math.Min(maximumVisibleDotsAmount, total);
        IsShown = total > 1;
        (back.IsInteractable, next.IsInteractable) = (selected > 0, selected < total - 1);
        list.SetItems(
            visible,
            (dot, pin) =>
            {
                var (value, skip) = visible < total ? GetPinValue(pin, selected, total, visible) : (pin, false);
                dot.SetInfo(value == selected, value, skip, Theme.Rarity[(int)state.targetRarity.Value], state.SelectSchema);
            }
        );
    }

    public void AddSelectedSchemaIndex(int addition)
    {
        if (state != null && state.selectedRankUpSchemaIndex.Value + addition is var index && index >= 0 && index < state.schemas.Count)
            state.SelectSchema(index);
    }

    /// <summary>What a dot stands for when there are more recipes than dots.</summary>
    /// <returns>The recipe's index, or skip for a gap.</returns>
    internal static (int value, bool skip) GetPinValue(int pinIndex, int selectedIndex, int totalElements, int totalVisibleElements)
    {
        int half = totalVisibleElements / 2,
            last = totalVisibleElements - 1,
            fromEnd = totalElements - totalVisibleElements + pinIndex;
        bool isNearStart = selectedIndex <= half,
            isNearEnd = selectedIndex >= totalElements - half - 1;
        if (pinIndex == 0)
            return (0, false);
        if (pinIndex == last)
            return (totalElements - 1, false);
        if (pinIndex == 1)
            return isNearStart ? (1, false) : (-1, true);
        if (pinIndex == last - 1)
            return isNearEnd ? (fromEnd, false) : (-1, true);
        return (
            isNearStart ? pinIndex
            : isNearEnd ? fromEnd
            : selectedIndex - half + pinIndex,
            false
        );
    }
}

public sealed class SchemeDotPinComponent : Button
{
    readonly Label numberComponent;
    Color color;
    bool isActive,
        skip;

    public SchemeDotPinComponent()
    {
        Style = null;
        Padding = 0;
        MinHeight = 0;
        Width = 62;
        Height = 62;
        Radius = 31;
        Background = new Look(PaintDot);
        Add(numberComponent = new Label(style: Theme.Value) { Anchor = Place.Center });
    }

    /// <param name="newSkip">Some recipes are left out here.</param>
    public void SetInfo(bool newIsActive, int index, bool newSkip, Color newColor, Action<int> onClickCallback)
    {
        (isActive, skip, color) = (newIsActive, newSkip, newColor);
        numberComponent.Text = skip ? "…" : $"{index + 1}";
        Pressed = skip ? null : () => onClickCallback(index);
        Repaint();
    }

    void PaintDot(IPainter p, Rect area)
    {
        if (skip)
            return;
        p.Fill(area, Theme.Ink, 31);
        p.Fill(area.Inflate(-4), isActive ? color : Color.Hex("24414E"), 27);
    }
}
