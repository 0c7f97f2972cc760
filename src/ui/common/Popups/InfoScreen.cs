using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A popup that explains something: a title, and lines with an icon and text.</summary>
public abstract class InfoScreen : PopupWindow
{
    protected InfoScreen(TextRef title, params ReadOnlySpan<(string icon, TextRef text)> lines)
        : base(1100)
    {
        background.SetTitle(title, "");
        foreach (var (icon, text) in lines)
            content.Add(
                new Row
                {
                    Width = Length.Fill,
                    Gap = 28,
                    Children = [new Icon(icon, 50, Theme.Tide), new Label(text) { Width = Length.Fill, IsBalanced = true }],
                }
            );
    }
}
