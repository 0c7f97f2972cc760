namespace Hollin.Screens;

/// <summary>A small red disc with the number of things that wait for the player. Floats over its parent's upper right corner.</summary>
public sealed class Badge : Part
{
    readonly Label label = new("", Theme.Value with { Size = 20, Color = Color.white }) { Anchor = Place.Center };

    public Badge(int count = 0)
    {
        (MinWidth, Height, Padding) = (38, 38, new Edges(11, 0));
        IsFloating = true;
        Anchor = Place.TopRight;
        Pivot = Place.Center;
        Offset = new float2(-10, 10);
        Add(label);
        Count = count;
    }

    /// <summary>0 hides the badge, and a negative number shows it without a number.</summary>
    public int Count
    {
        get;
        set
        {
            field = value;
            label.Text =
                value < 0 ? "!"
                : value > 99 ? "99+"
                : value.ToString(System.Globalization.CultureInfo.InvariantCulture);
            IsShown = value != 0;
        }
    }

    protected override void OnPaint(IPainter painter)
    {
        painter.Fill(Area, Theme.Ink, Size.y / 2);
        painter.Fill(Area.Inflate(-4), Theme.Warning, Size.y / 2 - 4);
    }
}
