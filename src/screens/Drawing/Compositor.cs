namespace Hollin.Screens;

/// <summary>
/// Turns the trees of parts into pictures and lays them over the frame. Painting happens only where something changed;
/// a frame without changes repeats the last frame's quads.
/// </summary>
sealed partial class Compositor(Engine engine) : IDisposable
{
    /// <summary>Position of a layer in the window.</summary>
    /// <param name="Turn">Cosine and sine of its angle.</param>
    readonly record struct Placement(float2 Origin, float Scale, float2 Turn, float Opacity, Rect Clip)
    {
        public bool IsTurned => Turn.y != 0;

        Transform2 Transform => new(Turn * Scale, new float2(-Turn.y, Turn.x) * Scale, Origin);

        public float2 ToWindow(float2 p) => IsTurned ? Transform.Apply(p) : Origin + p * Scale;

        public Rect ToWindow(Rect r) => IsTurned ? Transform.Apply(r) : new(Origin.x + r.x * Scale, Origin.y + r.y * Scale, r.width * Scale, r.height * Scale);

        public Rect ToLayer(Rect r) =>
            IsTurned ? Transform.Undo(r) : new((r.x - Origin.x) / Scale, (r.y - Origin.y) / Scale, r.width / Scale, r.height / Scale);
    }

    readonly record struct Item(Slice? Slice, DrawnPart? Part, Placement At, Rect Area);

    /// <summary>The state of the walk through one layer.</summary>
    ref struct Cursor
    {
        public Layer Layer;
        public Slice Slice;
        public Placement At;

        /// <summary>Clips other layers inside a part that clips its children. This layer's own pictures are clipped when they are painted.</summary>
        public Rect Clip;

        public readonly Placement Clipped => At with { Clip = Clip };
    }

    readonly TileStore tiles = new();
    readonly List<Item> items = [];
    float pixelsPerUnit;

    /// <summary>Tiles painted since the start.</summary>
    public int PaintedTiles => tiles.Uploads;

    /// <summary>Updates the position of all parts and collects what needs painting.</summary>
    public void Compose(List<Screen> screens, float pixelsPerUnit, int2 window)
    {
        this.pixelsPerUnit = pixelsPerUnit;
        items.Clear();
        int from = 0;
        for (int i = 0; i < screens.Count; i++)
            if (screens[i] is { CoversAll: true, State: PartState.Shown })
                from = i;
        var all = new Placement(float2.zero, 1, new float2(1, 0), 1, new Rect(0, 0, window.x, window.y));
        for (int i = from; i < screens.Count; i++)
            if (screens[i].IsOnScreen)
                VisitLayer(screens[i], all, Transform2.Scaling(pixelsPerUnit), 1);
        isStale = true;
    }

    void VisitLayer(Part part, in Placement outside, in Transform2 toLayer, float fade)
    {
        float size = toLayer.X.length,
            own = part.FullScale,
            scale = outside.Scale * own * size / pixelsPerUnit;
        float opacity = outside.Opacity * fade * part.FullOpacity;
        if (opacity <= 0.002f || scale <= 0)
            return;
        var turn = toLayer.X.y == 0 ? outside.Turn : Turned(outside.Turn, toLayer.X / size);
        if (part.Rotation != 0)
            turn = Turned(turn, Direction(part.Rotation));
        // Scale and rotation don't move this point.
        var middle = part.Size * part.TurnPoint;
        var origin = outside.ToWindow(toLayer.Apply(part.Bounds.position + part.FullShift + middle)) - Turned(turn, middle * (scale * pixelsPerUnit));
        // Unless they move, pictures are aligned to whole pixels.
        if (MathF.Abs(scale - 1f) < 0.0001f && turn.y == 0)
            (origin, scale) = (new float2(MathF.Round(origin.x), MathF.Round(origin.y)), 1f);
        var layer = part.Painted.Layer ??= new Layer(part, tiles);
        layer.Begin();
        var cursor = new Cursor
        {
            Layer = layer,
            At = new Placement(origin, scale, turn, opacity, outside.Clip),
            Clip = outside.Clip,
        };
        StartSlice(ref cursor);
        VisitInside(part, ref cursor, Transform2.Scaling(pixelsPerUnit), 1);
        layer.End();
    }

    static float2 Direction(float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180f);
        return new float2(cos, sin);
    }

    static float2 Turned(float2 turn, float2 v) => turn.y == 0 ? v : new float2(turn.x * v.x - turn.y * v.y, turn.y * v.x + turn.x * v.y);

    void StartSlice(ref Cursor cursor)
    {
        cursor.Slice = cursor.Layer.NextSlice();
        items.Add(new Item(cursor.Slice, null, cursor.At, default));
    }

    void Visit(Part part, ref Cursor cursor, in Transform2 parentToLayer, float fade)
    {
        if (!part.IsOnScreen)
            return;
        if (part.HasOwnLayer || part is DrawnPart)
        {
            if (part is DrawnPart drawn)
                AddDrawn(drawn, cursor, parentToLayer, fade);
            else
                VisitLayer(part, cursor.Clipped, parentToLayer, fade);
            // The following parts lie over it, so they need another picture.
            StartSlice(ref cursor);
            return;
        }
        VisitInside(part, ref cursor, parentToLayer.Of(Transform2.Of(part)), fade * part.FullOpacity);
    }

    void AddDrawn(DrawnPart part, in Cursor cursor, in Transform2 parentToLayer, float fade)
    {
        var at = cursor.Clipped with { Opacity = cursor.At.Opacity * fade * part.FullOpacity };
        var area = parentToLayer.Of(Transform2.Of(part)).Apply(part.Area);
        // The drawn part itself isn't rotated with its layer.
        var size = area.size * at.Scale;
        items.Add(new Item(null, part, at, at.IsTurned ? Around(at.ToWindow(area.center), size) : at.ToWindow(area)));
    }

    static Rect Around(float2 middle, float2 size) => new(middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y);

    void VisitInside(Part part, ref Cursor cursor, in Transform2 toLayer, float fade)
    {
        var record = part.Painted;
        var slice = cursor.Slice;
        bool paints = PaintingTypes.Paints(part);
        var pixels = paints || PaintingTypes.PaintsOver(part) ? toLayer.Apply(part.Area.Inflate(part.PaintOutset)) : default;
        var tree = pixels;
        var clip = cursor.Clip;
        if (part.ClipsChildren)
            cursor.Clip = clip.Intersect(cursor.At.ToWindow(toLayer.Apply(part.Area)));
        var children = part.DrawList;
        for (int i = 0; i < children.Count; i++)
        {
            Visit(children[i], ref cursor, toLayer, fade);
            if (children[i] is { IsOnScreen: true, HasOwnLayer: false } and not DrawnPart)
                tree = tree.Union(children[i].Painted.TreePixels);
        }
        cursor.Clip = clip;
        record.TreePixels = tree;
        if (record.IsDirty || record.Slice != slice || record.OverSlice != cursor.Slice || record.Pixels != pixels)
            UpdateRecord(record, slice, cursor.Slice, pixels);
        slice.Content = slice.Content.Union(pixels);
        if (cursor.Slice != slice && PaintingTypes.PaintsOver(part))
            cursor.Slice.Content = cursor.Slice.Content.Union(pixels);
    }

    static void UpdateRecord(PaintRecord record, Slice slice, Slice over, Rect pixels)
    {
        record.Slice?.Damage(record.Pixels);
        slice.Damage(pixels);
        if (record.OverSlice != record.Slice)
            record.OverSlice?.Damage(record.Pixels);
        if (over != slice)
            over.Damage(pixels);
        record.Slice = slice;
        record.OverSlice = over;
        record.Pixels = pixels;
        record.IsDirty = false;
    }

    public void Dispose()
    {
        tiles.Dispose();
        canvas?.Dispose();
        canvas = null;
    }
}
