namespace Hollin.Screens;

partial class Part
{
    /// <summary>1 as it is, 0 invisible. The part fades as one picture.</summary>
    public float Opacity
    {
        get;
        set => SetPlace(ref field, value);
    } = 1;

    /// <summary>0 keeps the colours, 1 takes them away.</summary>
    public float Gray
    {
        get;
        set => SetLook(ref field, value);
    }

    /// <summary>Drawn larger or smaller; the layout does not change.</summary>
    public float Scale
    {
        get;
        set => SetPlace(ref field, value);
    } = 1;

    /// <summary>Degrees, clockwise.</summary>
    public float Rotation
    {
        get;
        set => SetPlace(ref field, value);
    }

    /// <summary>Drawn elsewhere; the layout does not change.</summary>
    public float2 Shift
    {
        get;
        set => SetPlace(ref field, value);
    }

    /// <summary>What scale and rotation leave in place, see <see cref="Place"/>.</summary>
    public float2 TurnPoint
    {
        get;
        set => SetPlace(ref field, value);
    } = Place.Center;

    /// <summary>Children are cut off at the part's edge.</summary>
    public bool ClipsChildren
    {
        get;
        set => SetLook(ref field, value);
    }

    /// <summary>Corners of the clip.</summary>
    public float ClipRadius { get; init; }

    /// <summary>Painted behind the children.</summary>
    public Look? Background
    {
        get;
        set => SetLook(ref field, value);
    }

    /// <summary>
    /// The part has pixels of its own: moving, scaling, turning and fading it costs no painting. For what moves often and is
    /// painted rarely. Parts with a <see cref="Transition"/> have them anyway.
    /// </summary>
    public bool IsLayer { get; init; }

    /// <summary>Draws what lies behind the children. Nothing is kept between calls; <see cref="Repaint"/> asks for another.</summary>
    protected virtual void OnPaint(IPainter painter) => Background?.Paint(painter, Area);

    /// <summary>Draws what lies over the children.</summary>
    protected virtual void OnPaintOver(IPainter painter) { }

    /// <summary>How far the part paints over its edges, such as a shadow.</summary>
    protected virtual float Outset => Background?.Outset ?? 0;

    /// <summary>What the part painted itself has changed.</summary>
    public void Repaint()
    {
        if (Painted.IsDirty)
            return;
        Painted.IsDirty = true;
        Recompose();
    }

    /// <summary>The same for everything in it.</summary>
    public void RepaintAll()
    {
        Repaint();
        for (int i = 0; i < children.Count; i++)
            children[i].RepaintAll();
    }

    /// <summary>For properties that the part paints: keeps the value, and repaints when it is another one.</summary>
    protected void Repaint<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Repaint();
    }

    /// <summary>What the compositor keeps about the part.</summary>
    internal readonly PaintRecord Painted = new();

    /// <summary>By how much all that it paints is brighter, up to 1. What is clear stays clear.</summary>
    internal virtual float Light => 0;

    internal List<Part> ChildList => children;
    internal bool HasOwnLayer => IsLayer || Transition != null;
    internal float FullOpacity => Transition is { Fades: true } ? Opacity * presence : Opacity;
    internal float FullScale => Transition is { } t && presence < 1 ? Scale * (t.Scale + (1 - t.Scale) * presence) : Scale;
    internal float2 FullShift => Transition is { } t && presence < 1 ? Shift + t.Shift * (1 - presence) : Shift;
    internal float PaintOutset => Outset;

    internal void Paint(IPainter painter) => OnPaint(painter);

    internal void PaintOver(IPainter painter) => OnPaintOver(painter);

    /// <summary>Places or visibility have changed; pictures may still be good.</summary>
    internal void Recompose() => Host?.NotePicture();

    void ForgetPainted()
    {
        Painted.Forget();
        Recompose();
    }

    void SetLook<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        RepaintAll();
    }

    // A part with pixels of its own keeps them.
    void SetPlace<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (HasOwnLayer)
            Recompose();
        else
            RepaintAll();
    }
}
