namespace Hollin.Screens;

/// <summary>Where a part was last painted, so that the area can be cleared when it changes.</summary>
sealed class PaintRecord
{
    public bool IsDirty = true;

    /// <summary>The pictures of the part, if it has its own.</summary>
    public Layer? Layer;

    /// <summary>The slice with the part, and the one with what it paints over its children.</summary>
    public Slice? Slice,
        OverSlice;

    /// <summary>Area of the part's own painting, in pixels of the slice.</summary>
    public Rect Pixels;

    /// <summary>Area of the part and its descendants in the same layer, in pixels of the slice.</summary>
    public Rect TreePixels;

    public void Forget()
    {
        Slice?.Damage(Pixels);
        if (OverSlice != Slice)
            OverSlice?.Damage(Pixels);
        Slice = OverSlice = null;
        Pixels = TreePixels = default;
        IsDirty = true;
        Layer?.Clear();
    }
}
