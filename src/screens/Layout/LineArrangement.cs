namespace Hollin.Screens;

/// <summary>A row, or with x and y exchanged a column.</summary>
sealed class LineArrangement(bool isColumn) : Arrangement
{
    public override float2 Measure(Part part, float2 room)
    {
        var line = new Line(this, part, room);
        while (line.Next(out _)) { }
        return Pair(line.Used, math.max(line.Across, AcrossOfShares(part, room, line.Used, line.Shares)));
    }

    // For a row, the height of the children that share the remaining width: text needs more lines in less room.
    float AcrossOfShares(Part part, float2 room, float used, float shares)
    {
        float across = 0;
        if (shares <= 0 || !float.IsFinite(Along(room)))
            return across;
        float rest = math.max(0, Along(room) - used);
        foreach (var child in part.ChildList)
            if (child.TakesRoom && ShareOf(child) is > 0 and var share && !TakesAllAcross(child, room))
                across = math.max(across, Across(Outer(child, Pair(rest * share / shares, Across(room)))));
        return across;
    }

    bool TakesAllAcross(Part child, float2 room) => LengthAcross(child).Kind == LengthKind.Share && float.IsFinite(Across(room));

    public override void Arrange(Part part, Rect room)
    {
        var whole = new Line(this, part, room.size);
        while (whole.Next(out _)) { }
        float rest = math.max(0, Along(room.size) - whole.Used),
            at = Along(room.position) + (whole.Shares > 0 ? 0 : rest * Along(part.Align));
        var line = new Line(this, part, room.size);
        while (line.Next(out var child))
        {
            float share = ShareOf(child),
                size = share > 0 ? rest * share / whole.Shares : line.Size;
            var cell = isColumn ? new Rect(room.x, at, room.width, size) : new Rect(at, room.y, size, room.height);
            if (share > 0)
                Stretch(child, cell, part.Align);
            else
                Place(child, cell, part.Align);
            at += size + part.Gap;
        }
    }

    /// <summary>Goes through the children in order. Each can use the room that the ones before it have left.</summary>
    ref struct Line(LineArrangement arrangement, Part part, float2 room)
    {
        int index,
            count;

        /// <summary>Length of the children so far with gaps, without those that share the rest.</summary>
        public float Used;

        /// <summary>Sum of the weights of the children that share the rest.</summary>
        public float Shares;

        /// <summary>Size of those children across the line.</summary>
        public float Across;

        /// <summary>Length of the current child.</summary>
        public float Size;

        public bool Next(out Part child)
        {
            while (index < part.ChildList.Count && !part.ChildList[index].TakesRoom)
                index++;
            child = index < part.ChildList.Count ? part.ChildList[index++] : part;
            if (child == part)
                return false;
            Used += count++ > 0 ? part.Gap : 0;
            float share = arrangement.ShareOf(child);
            Shares += share;
            if (share > 0 && float.IsFinite(arrangement.Along(room)))
            {
                Used += Size = arrangement.Along(child.Margin.Size);
                return true;
            }
            var size = Outer(child, arrangement.Pair(math.max(0, arrangement.Along(room) - Used), arrangement.Across(room)));
            Used += Size = arrangement.Along(size);
            Across = math.max(Across, arrangement.TakesAllAcross(child, room) ? 0 : arrangement.Across(size));
            return true;
        }
    }

    // The length is set by the share; only across the line does the child's own size count.
    void Stretch(Part child, Rect cell, float2 align)
    {
        var room = new Rect(
            cell.x + child.Margin.Left,
            cell.y + child.Margin.Top,
            math.max(0, cell.width - child.Margin.Size.x),
            math.max(0, cell.height - child.Margin.Size.y)
        );
        float own = Across(child.Measure(room.size)),
            shift = (Across(room.size) - own) * Across(child.Anchor ?? align);
        child.Arrange(
            isColumn
                ? new Rect(room.x + shift + child.Offset.x, room.y + child.Offset.y, own, room.height)
                : new Rect(room.x + child.Offset.x, room.y + shift + child.Offset.y, room.width, own)
        );
    }

    float Along(float2 v) => isColumn ? v.y : v.x;

    float Across(float2 v) => isColumn ? v.x : v.y;

    float2 Pair(float along, float across) => isColumn ? new float2(across, along) : new float2(along, across);

    Length LengthAcross(Part child) => isColumn ? child.Width : child.Height;

    float ShareOf(Part child)
    {
        var length = isColumn ? child.Height : child.Width;
        return length.Kind == LengthKind.Share ? length.Value : 0;
    }
}
