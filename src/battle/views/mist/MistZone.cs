namespace Orrery.Views;

/// <summary>The cells of a mist zone on the map on screen, and the puffs over them.</summary>
public sealed class MistZone : Scenescript
{
    /// <inheritdoc cref="Zone.bounds"/>
    public Bounds[] bounds = [];

    public Grid grid = null!;
    public Cell[] cells = [];

    /// <summary>The template of the effect on each cell.</summary>
    public Tessform? vfxTessform;

    public readonly List<Sceneprop> vfxInstances = [];

    public void SetupByBounds()
    {
        cells = grid.GetCellsByBounds(bounds);
        BuildZone(cells, vfxTessform, vfxInstances, prop);
    }

    public void ApplyData(MapData.MistZone data)
    {
        cells = grid.GetCellsByBounds(data.points);
        BuildZone(cells, vfxTessform, vfxInstances, prop);
    }

    public static void ApplyData(Grid grid, MapData.MistZone data, Tessform? template, Sceneprop parent) =>
        BuildZone(grid.GetCellsByBounds(data.points), template, null, parent);

    public static void BuildZone(Cell[] cells, Tessform? template, List<Sceneprop>? instances, Sceneprop parent)
    {
        if (cells.Length > 0)
            InstantiateVFX(cells, template, instances, parent);
    }

    /// <summary>Creates an effect on each cell. Replaces those in the list.</summary>
    public static void InstantiateVFX(Cell[] cells, Tessform? template, List<Sceneprop>? instances, Sceneprop parent)
    {
        foreach (var old in instances ?? [])
            old.Destroy();
        instances?.Clear();
        if (template == null)
            return;
        foreach (var cell in cells)
        {
            var instance = template.Instantiate(cell.grid.GetWorldPosition(cell), quaternion.identity, parent);
            instances?.Add(instance);
        }
    }
}
