namespace Orrery.Views;

/// <summary>A cell of the map on screen.</summary>
public sealed class Cell : Scenescript
{
    public Grid grid = null!;

    /// <summary>From the lower left corner, which is (0, 0).</summary>
    public int2 position;

    public float3 worldPosition;

    /// <summary>The eight cells around this one: up, then clockwise; null beyond the map's edge.</summary>
    public readonly Cell?[] neighbours = new Cell?[8];

    /// <summary>The border of the zone that has the cell.</summary>
    public Scenescript? zone;
}
