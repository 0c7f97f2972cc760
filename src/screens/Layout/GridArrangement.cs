namespace Hollin.Screens;

sealed class GridArrangement(int columns) : Arrangement
{
    public override float2 Measure(Part part, float2 room) => Run(part, new Rect(0, 0, room.x, room.y), place: false);

    public override void Arrange(Part part, Rect room) => Run(part, room, place: true);

    float2 Run(Part part, Rect room, bool place)
    {
        var children = part.ChildList;
        bool endless = !float.IsFinite(room.width);
        float cell = endless ? WidestChild(children, room.size) : math.max(0, (room.width - part.Gap * (columns - 1)) / columns);
        float y = 0,
            height = 0;
        int column = 0;
        for (int i = 0, lineStart = 0; i < children.Count; i++)
        {
            if (children[i].TakesRoom)
            {
                height = math.max(height, Outer(children[i], new float2(cell, float.PositiveInfinity)).y);
                column++;
            }
            if (column == 0 || column < columns && i + 1 < children.Count)
                continue;
            if (place)
                PlaceLine(part, lineStart, i, room, cell, y, height);
            y += height + part.Gap;
            (column, height, lineStart) = (0, 0, i + 1);
        }
        return new float2(endless ? cell * columns + part.Gap * (columns - 1) : room.width, math.max(0, y - part.Gap));
    }

    static float WidestChild(List<Part> children, float2 room)
    {
        float width = 0;
        for (int i = 0; i < children.Count; i++)
            width = children[i].TakesRoom ? math.max(width, Outer(children[i], room).x) : width;
        return width;
    }

    static void PlaceLine(Part part, int from, int to, Rect room, float cell, float y, float height)
    {
        float x = room.x;
        for (int i = from; i <= to; i++)
        {
            if (!part.ChildList[i].TakesRoom)
                continue;
            Place(part.ChildList[i], new Rect(x, room.y + y, cell, height), part.Align);
            x += cell + part.Gap;
        }
    }
}
