namespace Hollin.Screens;

/// <summary>Children side by side, vertically centred.</summary>
public sealed class Row : Part
{
    public Row()
    {
        Arrangement = Arrangement.Row;
        Align = Place.Left;
    }
}

/// <summary>Children one below the other.</summary>
public sealed class Column : Part
{
    public Column() => Arrangement = Arrangement.Column;
}

/// <summary>Children side by side, in as many lines as they need.</summary>
public sealed class Flow : Part
{
    public Flow() => Arrangement = Arrangement.Flow;
}

/// <summary>Children in cells of equal width.</summary>
public sealed class Grid : Part
{
    public Grid(int columns) => Arrangement = Arrangement.Grid(columns);
}

/// <summary>An empty area. Without a size it pushes its neighbours in a row or column apart.</summary>
public sealed class Space : Part
{
    public Space() => (Width, Height) = (Length.Fill, Length.Fill);

    public Space(float size) => (Width, Height) = (size, size);
}
