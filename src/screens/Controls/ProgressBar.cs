namespace Hollin.Screens;

/// <summary>Shows progress from 0 to 1.</summary>
public class ProgressBar : Part
{
    public ProgressBar() => (MinWidth, Height) = (120, 15);

    public float Value
    {
        get;
        set
        {
            value = math.clamp(value, 0, 1);
            if (field == value)
                return;
            field = value;
            Repaint();
            Changed?.Invoke(value);
        }
    }

    public Color Color
    {
        get;
        set => Repaint(ref field, value);
    } = Theme.Tide;

    /// <summary>Raised only if the value differs.</summary>
    public event Action<float>? Changed;

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        Theme.PaintBar(painter, Area, Value, Color);
    }
}
