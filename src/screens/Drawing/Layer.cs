namespace Hollin.Screens;

/// <summary>
/// The pictures of a part that has its own. There are several if other layers lie between its children: one for everything below them, one for everything
/// above.
/// </summary>
sealed class Layer(Part root, TileStore tiles)
{
    readonly List<Slice> slices = [];

    public Part Root => root;
    public int UsedSlices { get; private set; }

    public void Begin() => UsedSlices = 0;

    public Slice NextSlice()
    {
        if (UsedSlices == slices.Count)
            slices.Add(new Slice(this, tiles));
        var slice = slices[UsedSlices++];
        slice.Content = default;
        return slice;
    }

    /// <summary>Frees the tiles of unused slices.</summary>
    public void End()
    {
        for (int i = UsedSlices; i < slices.Count; i++)
            slices[i].Clear();
    }

    public void Clear()
    {
        foreach (var slice in slices)
            slice.Clear();
    }
}
