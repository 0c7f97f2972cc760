using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Texts and buttons of an experiment, at the left edge of the scene.</summary>
public sealed class ExperimentPanel : Screen
{
    ExperimentPanel(string title, Part[] rows)
    {
        (TakesFocus, LetsPointerThrough) = (false, true);
        (Padding, Align) = (Theme.WideGap, Place.TopLeft);
        Children =
        [
            new Column
            {
                Width = 470,
                Background = Theme.Panel,
                Padding = 24,
                Gap = 14,
                Children = [new Label(title, Theme.Heading with { Color = Theme.Amber }), .. rows],
            },
        ];
    }

    public static ExperimentPanel Show(string title, params Part[] rows)
    {
        var panel = new ExperimentPanel(title, rows);
        ScreenStack.current.Show(panel, immediately: true);
        return panel;
    }

    public static Button Button(string text, Action pressed) => new(text) { Width = Length.Fill, Pressed = pressed };

    /// <summary>A row of two or three buttons.</summary>
    public static Row Line(params Part[] parts) =>
        new()
        {
            Width = Length.Fill,
            Gap = 12,
            Children = parts,
        };
}
