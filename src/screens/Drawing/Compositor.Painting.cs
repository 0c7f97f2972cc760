namespace Hollin.Screens;

partial class Compositor
{
    // So many tiles are painted at one go.
    const int widest = 16, highest = 8;

    readonly record struct Quad(Texture? Texture, Rect Place, Rect Part, float Opacity, DrawnPart? Drawn, Rect Clip, float PixelsPerUnit);

    readonly List<Quad> quads = [];
    readonly List<(int2 from, int2 to)> pending = [];
    IPaintSurface? canvas;
    bool isStale;
    int picture;

    /// <summary>Lays everything over the window's picture.</summary>
    public void Draw(QuadBatch batch)
    {
        if (isStale)
            Rebuild();
        foreach (var quad in quads)
            if (quad.Drawn is { } part)
                part.Draw(batch, quad.Place, quad.PixelsPerUnit, quad.Opacity, quad.Clip);
            else
                batch.Add(quad.Texture, quad.Place, quad.Part, new Color(1, 1, 1, quad.Opacity));
    }

    void Rebuild()
    {
        isStale = false;
        picture++;
        quads.Clear();
        foreach (var item in items)
        {
            if (item.Slice is { } slice)
                AddTiles(slice, item.At);
            else
                quads.Add(new Quad(null, item.Area, default, item.At.Opacity, item.Part, item.At.Clip, pixelsPerUnit * item.At.Scale));
        }
    }

    void AddTiles(Slice slice, in Placement at)
    {
        var seen = at.ToLayer(at.Clip).Intersect(slice.Content);
        if (seen.width > 0 && seen.height > 0)
        {
            var (from, to) = Slice.TilesOf(seen);
            PaintDirty(slice, from, to);
            for (int y = from.y; y <= to.y; y++)
                for (int x = from.x; x <= to.x; x++)
                    AddTile(slice.GetTile(new int2(x, y)), x, y, at);
        }
        slice.DropUnseen(picture);
    }

    void AddTile(Tile tile, int x, int y, in Placement at)
    {
        tile.LastSeen = picture;
        if (tile.Page == null)
            return;
        var filled = tile.Filled;
        var place = at.ToWindow(filled.Offset(new float2(x * Tile.Size, y * Tile.Size)));
        var seen = place.Intersect(at.Clip);
        if (seen.width <= 0 || seen.height <= 0)
            return;
        var part = new Rect(tile.Corner.x + 1 + filled.x + (seen.x - place.x) / at.Scale, tile.Corner.y + 1 + filled.y + (seen.y - place.y) / at.Scale, seen.width / at.Scale, seen.height / at.Scale);
        quads.Add(new Quad(tile.Page, seen, part, at.Opacity, null, default, 0));
    }

    void PaintDirty(Slice slice, int2 from, int2 to)
    {
        pending.Clear();
        for (int y = from.y; y <= to.y; y++)
            for (int x = from.x; x <= to.x; x++)
                if (slice.GetTile(new int2(x, y)).IsDirty)
                    Collect(new int2(x, y));
        JoinLines();
        foreach (var (first, last) in pending)
            Paint(slice, first, last);
    }

    void Collect(int2 tile)
    {
        if (pending.Count > 0 && pending[^1] is var (from, to) && to.y == tile.y && to.x + 1 == tile.x && tile.x - from.x < widest)
            pending[^1] = (from, tile);
        else
            pending.Add((tile, tile));
    }

    // A rectangle takes in the line below it when that is as wide.
    void JoinLines()
    {
        for (int i = 1; i < pending.Count; i++)
        {
            var (from, to) = pending[i];
            int above = pending.FindIndex(0, i, p => p.to.y == from.y - 1 && p.from.x == from.x && p.to.x == to.x && to.y - p.from.y < highest);
            if (above < 0)
                continue;
            pending[above] = (pending[above].from, to);
            pending.RemoveAt(i--);
        }
    }

    void Paint(Slice slice, int2 from, int2 to)
    {
        int width = (to.x - from.x + 1) * Tile.Size + 2, height = (to.y - from.y + 1) * Tile.Size + 2;
        canvas ??= engine.painting.CreateSurface(widest * Tile.Size + 2, highest * Tile.Size + 2);
        var corner = new int2(from.x * Tile.Size - 1, from.y * Tile.Size - 1);
        var area = new Rect(corner.x, corner.y, width, height);
        var painter = canvas.Begin(corner, pixelsPerUnit, width, height);
        var root = slice.Layer.Root;
        painter.Save();
        if (root.Rotation != 0)
            painter.Transform(new float2(1, 1), root.Rotation, root.Size * root.TurnPoint);
        if (root.Gray > 0)
            painter.BeginGroup(1, root.Gray);
        PaintInside(root, painter, slice, area);
        if (root.Gray > 0)
            painter.Restore();
        painter.Restore();
        for (int y = from.y; y <= to.y; y++)
            for (int x = from.x; x <= to.x; x++)
                tiles.Fill(slice.GetTile(new int2(x, y)), canvas.Pixels, width, (x - from.x) * Tile.Size, (y - from.y) * Tile.Size);
    }

    static void Paint(Part part, IPainter painter, Slice slice, Rect area)
    {
        if (!part.IsOnScreen || part.HasOwnLayer || part is DrawnPart || !part.Painted.TreePixels.Overlaps(area))
            return;
        painter.Save();
        painter.Move(part.Bounds.position + part.FullShift);
        if (part.Rotation != 0 || part.FullScale != 1)
            painter.Transform(new float2(part.FullScale, part.FullScale), part.Rotation, part.Size * part.TurnPoint);
        bool isGroup = part.FullOpacity < 1 || part.Gray > 0;
        if (isGroup)
            painter.BeginGroup(part.FullOpacity, part.Gray);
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
            foreach (var child in part.ChildList)
                Paint(child, painter, slice, area);
            if (part.ClipsChildren)
                painter.Restore();
        }
        if (isNear && record.OverSlice == slice)
            part.PaintOver(painter);
    }
}
