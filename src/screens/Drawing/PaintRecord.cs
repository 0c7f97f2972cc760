namespace Hollin.Screens;

/// <summary>Where a part was painted last, so that the place can be cleaned when it changes.</summary>
sealed class PaintRecord
{
    public bool IsDirty = true;

    /// <summary>The pictures of a part that has its own.</summary>
    public Layer? Layer;

    /// <summary>The picture that holds the part, and the one that holds what it paints over its children.</summary>
    public Slice? Slice,
        OverSlice;

    /// <summary>The part's own painting, in the slice's pixels.</summary>
    public Rect Pixels;

    /// <summary>The same with everything in it, as far as it lies in the same layer.</summary>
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
