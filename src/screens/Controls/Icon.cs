namespace Hollin.Screens;

/// <summary>One of the icons, given by its name.</summary>
public sealed class Icon : Part
{
    public Icon(string name, float size = 40, Color? color = null)
    {
        Name = name;
        Color = color ?? Theme.Bone;
        (Width, Height) = (size, size);
    }

    public string Name
    {
        get;
        set => Repaint(ref field, value);
    }
    public Color Color
    {
        get;
        set => Repaint(ref field, value);
    }

    /// <summary>Width of a dark outline, for icons over a picture.</summary>
    public float Outline { get; init; }

    protected override float Outset => Outline;

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        if (Name.Length > 0)
            painter.Icon(Name, Area, Color, Outline, Theme.Ink);
    }
}
