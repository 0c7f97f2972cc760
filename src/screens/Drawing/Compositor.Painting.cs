namespace Hollin.Screens;

partial class Compositor
{
    // Maximum number of tiles that are painted together.
    const int maxTilesAcross = 16,
        maxTilesDown = 8;

    /// <param name="Place">In pixels of the window, or of the layer if it is rotated.</param>
    /// <param name="Part">In pixels of the texture.</param>
    readonly record struct Quad(Texture? Texture, DrawnPart? Drawn, Rect Place, Rect Part, Placement At);

    readonly List<Quad> quads = [];
    readonly List<(int2 from, int2 to)> pending = [];

    /// <summary>The rectangles to paint together, with their corners on the canvas.</summary>
    readonly List<(Slice slice, Rect area, int2 corner)> waiting = [];

    IPaintSurface? canvas;
    int2 nextCorner,
        usedCanvas;
    bool isStale;
    int picture;

    /// <summary>Draws the whole interface over the window's picture.</summary>
    public void Draw(QuadBatch batch)
    {
        if (isStale)
            Rebuild();
        foreach (var quad in quads)
            if (quad.Drawn is { } part)
                part.Draw(batch, quad.Place, pixelsPerUnit * quad.At.Scale, quad.At.Opacity, quad.At.Clip);
            else if (quad.At.IsTurned)
                AddTurned(batch, quad);
            else
                batch.Add(quad.Texture, quad.Place, quad.Part, Color.white.WithAlpha(quad.At.Opacity));
    }

    static void AddTurned(QuadBatch batch, in Quad quad)
    {
        var (at, area, texture) = (quad.At, quad.Place, quad.Texture!);
        var seen = at.ToWindow(area);
        batch.clip = seen.Intersect(at.Clip) == seen ? null : at.Clip;
        var corners = batch.AddQuad(texture);
        uint color = QuadBatch.Pack(Color.white.WithAlpha(at.Opacity));
        for (int i = 0; i < 4; i++)
        {
            var corner = new float2(i is 1 or 2 ? 1 : 0, i > 1 ? 1 : 0);
            var to = at.ToWindow(area.position + area.size * corner);
            var from = quad.Part.position + quad.Part.size * corner;
            corners[i] = new QuadVertex(new float3(to.x, to.y, 0), new float2(from.x / texture.width, from.y / texture.height), color);
        }
        batch.clip = null;
    }

    void Rebuild()
    {
        isStale = false;
        picture++;
        quads.Clear();
        foreach (var item in items)
            if (item.Slice is { } slice)
                PaintSlice(slice, item.At);
        PaintWaiting();
        foreach (var item in items)
        {
            if (item.Slice is { } slice)
                AddTiles(slice, item.At);
            else
                quads.Add(new Quad(null, item.Part, item.Area, default, item.At));
        }
    }

    static (int2 from, int2 to) SeenTiles(Slice slice, in Placement at)
    {
        var seen = at.ToLayer(at.Clip).Intersect(slice.Content);
        return seen.width > 0 && seen.height > 0 ? Slice.TilesOf(seen) : (int2.zero, new int2(-1, -1));
    }

    void PaintSlice(Slice slice, in Placement at)
    {
        var (from, to) = SeenTiles(slice, at);
        slice.DropUnseen(from, to, picture);
        if (to.x >= from.x)
            PaintDamaged(slice, from, to);
        slice.Damaged.Clear();
        PaintNew(slice, from, to);
    }

    void AddTiles(Slice slice, in Placement at)
    {
        var (from, to) = SeenTiles(slice, at);
        for (int y = from.y; y <= to.y; y++)
        for (int x = from.x; x <= to.x; x++)
            AddTile(slice.Find(new int2(x, y))!, x, y, at);
    }

    void AddTile(Tile tile, int x, int y, in Placement at)
    {
        tile.LastSeen = picture;
        if (tile.Page == null)
            return;
        // The border is filled by the neighbouring tiles.
        var filled = tile.Filled.Intersect(new Rect(1, 1, Tile.Size, Tile.Size));
        var inLayer = filled.Offset(new float2(x * Tile.Size - 1, y * Tile.Size - 1));
        if (at.IsTurned)
        {
            quads.Add(new Quad(tile.Page, null, inLayer, filled.Offset(new float2(tile.Corner.x, tile.Corner.y)), at));
            return;
        }
        var area = at.ToWindow(inLayer);
        var seen = area.Intersect(at.Clip);
        if (seen.width <= 0 || seen.height <= 0)
            return;
        var part = new Rect(
            tile.Corner.x + filled.x + (seen.x - area.x) / at.Scale,
            tile.Corner.y + filled.y + (seen.y - area.y) / at.Scale,
            seen.width / at.Scale,
            seen.height / at.Scale
        );
        quads.Add(new Quad(tile.Page, null, seen, part, at));
    }

    void PaintDamaged(Slice slice, int2 from, int2 to)
    {
        var seen = Tile.AreaOf(from).Union(Tile.AreaOf(to));
        foreach (var area in slice.Damaged)
        {
            var region = area.Intersect(seen);
            for (float y = region.y; y < region.yMax; y += maxTilesDown * Tile.Size)
            for (float x = region.x; x < region.xMax; x += maxTilesAcross * Tile.Size)
                Paint(slice, new Rect(x, y, math.min(region.xMax - x, maxTilesAcross * Tile.Size), math.min(region.yMax - y, maxTilesDown * Tile.Size)));
        }
    }

    void PaintNew(Slice slice, int2 from, int2 to)
    {
        pending.Clear();
        for (int y = from.y; y <= to.y; y++)
        for (int x = from.x; x <= to.x; x++)
            if (slice.Find(new int2(x, y)) == null)
            {
                slice.Add(new int2(x, y));
                Collect(new int2(x, y));
            }
        JoinLines();
        // PERF: a card's picture only covers a third of its tiles.
        var content = ChangedAreas.RoundOutwards(slice.Content);
        foreach (var (first, last) in pending)
            if (Tile.AreaOf(first).Union(Tile.AreaOf(last)).Intersect(content) is { width: > 0, height: > 0 } area)
                Paint(slice, area);
    }

    // Adjacent tiles of a line become one rectangle.
    void Collect(int2 tile)
    {
        if (pending.Count > 0 && pending[^1] is var (from, to) && to.y == tile.y && to.x + 1 == tile.x && tile.x - from.x < maxTilesAcross)
            pending[^1] = (from, tile);
        else
            pending.Add((tile, tile));
    }

    // A rectangle is joined with the one below it if that has the same width.
    void JoinLines()
    {
        for (int i = 1; i < pending.Count; i++)
        {
            var (from, to) = pending[i];
            for (int k = i - 1; k >= 0; k--)
            {
                var above = pending[k];
                if (above.to.y != from.y - 1 || above.from.x != from.x || above.to.x != to.x || to.y - above.from.y >= maxTilesDown)
                    continue;
                pending[k] = (above.from, to);
                pending.RemoveAt(i--);
                break;
            }
        }
    }

    /// <summary>Queues the rectangle, because painting all cards of a screen together is much faster than one by one.</summary>
    void Paint(Slice slice, Rect area)
    {
        int width = (int)area.width,
            height = (int)area.height;
        canvas ??= engine.painting.CreateSurface(maxTilesAcross * Tile.Size + 2, maxTilesDown * Tile.Size + 2);
        if (nextCorner.x + width > canvas.Width)
            nextCorner = new int2(0, usedCanvas.y);
        if (nextCorner.y + height > canvas.Height)
            PaintWaiting();
        waiting.Add((slice, area, nextCorner));
        nextCorner.x += width;
        usedCanvas = new int2(math.max(usedCanvas.x, nextCorner.x), math.max(usedCanvas.y, nextCorner.y + height));
    }

    void PaintWaiting()
    {
        if (waiting.Count == 0)
            return;
        canvas!.Begin(usedCanvas.x, usedCanvas.y);
        foreach (var (slice, area, corner) in waiting)
            PaintRoot(
                slice.Layer.Root,
                canvas.Place(corner, new int2((int)area.width, (int)area.height), new int2((int)area.x, (int)area.y), pixelsPerUnit),
                slice,
                area
            );
        var painted = canvas.Pixels;
        foreach (var (slice, area, corner) in waiting)
            Write(slice, area, painted[(corner.y * usedCanvas.x + corner.x)..]);
        waiting.Clear();
        nextCorner = usedCanvas = int2.zero;
    }

    /// <summary>Copies a painted rectangle to the existing tiles that it touches.</summary>
    void Write(Slice slice, Rect area, ReadOnlySpan<uint> painted)
    {
        var (from, to) = Slice.TilesOf(area.Inflate(1));
        for (int y = from.y; y <= to.y; y++)
        for (int x = from.x; x <= to.x; x++)
        {
            var whole = Tile.AreaOf(new int2(x, y));
            var common = whole.Intersect(area);
            if (common.width > 0 && common.height > 0 && slice.Find(new int2(x, y)) is { } tile)
                tiles.Write(tile, common.Offset(-whole.position), painted, usedCanvas.x, (int)(common.x - area.x), (int)(common.y - area.y));
        }
    }

    static void PaintRoot(Part root, IPainter painter, Slice slice, Rect area)
    {
        bool isGroup = root.Gray > 0 || root.Light > 0;
        if (isGroup)
            painter.BeginGroup(1, root.Gray, root.Light);
        PaintInside(root, painter, slice, area);
        if (isGroup)
            painter.Restore();
    }

    static void Paint(Part part, IPainter painter, Slice slice, Rect area)
    {
        if (!part.IsOnScreen || part.HasOwnLayer || part is DrawnPart || !part.Painted.TreePixels.Overlaps(area))
            return;
        painter.Save();
        painter.Move(part.Bounds.position + part.FullShift);
        if (part.Rotation != 0 || part.FullScale != 1)
            painter.Transform(new float2(part.FullScale, part.FullScale), part.Rotation, part.Size * part.TurnPoint);
        bool isGroup = part.FullOpacity < 1 || part.Gray > 0 || part.Light > 0;
        if (isGroup)
            painter.BeginGroup(part.FullOpacity, part.Gray, part.Light);
        PaintInside(part, painter, slice, area);
        if (isGroup)
            painter.Restore();
        painter.Restore();
    }

    static void PaintInside(Part part, IPainter painter, Slice slice, Rect area)
    {
        var record = part.Painted;
        bool isNear = record.Pixels.Overlaps(area);
        if (isNear && record.Slice == slice)
            part.Paint(painter);
        if (part.ChildList.Count > 0)
        {
            if (part.ClipsChildren)
            {
                painter.Save();
                painter.Clip(part.Area, part.ClipRadius);
            }
            foreach (var child in part.DrawList)
                Paint(child, painter, slice, area);
            if (part.ClipsChildren)
                painter.Restore();
        }
        if (isNear && record.OverSlice == slice)
            part.PaintOver(painter);
    }
}
