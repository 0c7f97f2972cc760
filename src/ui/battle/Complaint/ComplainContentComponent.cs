using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The reasons to choose from, any number of them.</summary>
public sealed class ComplainContentComponent : Part
{
    readonly ListPart<ButtonComplainOptionComponent> options;
    readonly Button buttonCancel,
        buttonSend;
    readonly DisableButtonModule sendModule = new() { showDisabledHint = false };
    readonly HashSet<int> selected = [];
    Action<IReadOnlySet<int>>? onSendCallback;

    public ComplainContentComponent()
    {
        Width = Length.Fill;
        Arrangement = Arrangement.Column;
        Gap = 34;
        Align = Place.Top;
        Children =
        [
            options = new ListPart<ButtonComplainOptionComponent>(static () => new ButtonComplainOptionComponent())
            {
                Width = Length.Fill,
                Arrangement = Arrangement.Flow,
                Gap = 18,
                Align = Place.Top,
            },
            new Row
            {
                Gap = 24,
                Children =
                [
                    buttonCancel = new Button(Texts.PopupCancel)
                    {
                        Width = 280,
                        Height = 92,
                        Pressed = () => Screen?.Hide(),
                    },
                    buttonSend = new Button(Texts.ReportSend)
                    {
                        Width = 340,
                        Height = 92,
                        Style = ButtonStyle.Main,
                        Pressed = Send,
                        Modules = [sendModule],
                    },
                ],
            },
        ];
    }

    public void SetData(Action<IReadOnlySet<int>> onSendCallback) => this.onSendCallback = onSendCallback;

    /// <summary>Chooses a reason, or takes the choice back.</summary>
    public void SetSelected(int analyticsKey)
    {
        if (!selected.Remove(analyticsKey))
            selected.Add(analyticsKey);
        Redraw();
    }

    public void Send() => onSendCallback?.Invoke(selected);

    protected override void OnShowBegin()
    {
        selected.Clear();
        Redraw();
    }

    void Redraw()
    {
        options.SetItems(
            ComplainOptionsConfig.instance.complainOptions,
            (item, option) => item.SetData(selected.Contains(option.analyticsKey), option.loc, option.analyticsKey, SetSelected)
        );
        sendModule.SetDisableState(selected.Count == 0);
    }
}

/// <summary>A reason, as wide as its words; green with a tick when it is chosen.</summary>
public sealed class ButtonComplainOptionComponent : Button
{
    const float horPaddings = 30;

    Action<int>? onSelected;
    int analyticsKey;

    public ButtonComplainOptionComponent()
    {
        Radius = 38;
        Height = 76;
        Padding = new Edges(horPaddings, 12);
        TextStyle = Theme.Strong;
        Pressed = () => onSelected?.Invoke(analyticsKey);
    }

    public void SetData(bool selected, TextRef? loc, int analyticsKey, Action<int> onSelected)
    {
        (this.analyticsKey, this.onSelected) = (analyticsKey, onSelected);
        (Text, Style, IconName) = (loc, selected ? ButtonStyle.Confirm : ButtonStyle.Plain, selected ? "CheckBold" : null);
    }
}
