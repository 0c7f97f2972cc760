using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A button with an icon, a name, and a line of current news.</summary>
public sealed class MainTile : Button
{
    readonly Label note;

    /// <param name="text">If null, the tile is small.</param>
    public MainTile(string icon, Color color, TextRef name, TextRef? text = null)
    {
        bool isSmall = text == null;
        (Style, Radius) = (null, Theme.TileRadius);
        Background = Theme.Tile.With(Theme.Glow(color, isSmall ? new float2(45, 47) : new float2(55, 55)));
        Width = isSmall ? 217 : 395;
        Height = isSmall ? 95 : 110;
        Align = Place.Left;
        Padding = new Edges(isSmall ? 18 : 30, 0);
        note = new Label(text, Theme.Note)
        {
            MaxLines = 1,
            SmallestScale = 0.8f,
            IsHiddenByDefault = isSmall,
        };
        Children =
        [
            new Row
            {
                Gap = isSmall ? 12 : 22,
                Children =
                [
                    new Icon(icon, isSmall ? 40 : 50, color),
                    new Column
                    {
                        Children = [new Label(name, isSmall ? Theme.Heading with { Size = 27 } : Theme.Heading) { MaxLines = 1, SmallestScale = 0.7f }, note],
                    },
                ],
            },
        ];
    }

    public Caption Note
    {
        get => note.Text;
        set => note.Text = value;
    }
}
