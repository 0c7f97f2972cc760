using Hollin;
using Orrery.Gameplay;

namespace Orrery.Workshop;

/// <summary>Where else a stroke is painted, so that a map stays fair.</summary>
enum Sides
{
    /// <summary>Nowhere else.</summary>
    One,

    /// <summary>Left and right mirror each other.</summary>
    Mirrored,

    /// <summary>The map looks the same when it is turned by half.</summary>
    Turned,

    /// <summary>Each quarter mirrors its neighbours.</summary>
    All,
}

static class SidesExt
{
    // Some cells of a fair map are decorated on one side alone.
    const float alike = 0.85f;

    static readonly (bool x, bool y)[][] flips =
    [
        [(false, false)],
        [(false, false), (true, false)],
        [(false, false), (true, true)],
        [(false, false), (true, false), (false, true), (true, true)],
    ];

    /// <summary>The block itself, then its images.</summary>
    public static CellBox[] ImagesOf(this Sides sides, CellBox block, MapData map)
    {
        var bounds = map.GetBounds(TileMapBorder.None);
        int3 opposite = bounds.min + bounds.max - block.position - block.size;
        return
        [
            .. flips[(int)sides]
                .Select(flip => new CellBox(
                    new int3(flip.x ? opposite.x : block.position.x, flip.y ? opposite.y : block.position.y, block.position.z),
                    block.size
                )),
        ];
    }

    /// <summary>How the map's own ground lies; one side when it is bare or different everywhere.</summary>
    public static Sides SidesOf(MapData map)
    {
        var bounds = map.GetBounds(TileMapBorder.None);
        if (map.tiles.Distinct().Take(2).Count() < 2)
            return Sides.One;
        float best = Enumerable.Range(1, 3).Max(sides => Likeness((Sides)sides));
        // Whatever is alike in all quarters is alike in halves too.
        return best < alike ? Sides.One
            : Likeness(Sides.All) >= alike ? Sides.All
            : Likeness(Sides.Turned) >= best ? Sides.Turned
            : Sides.Mirrored;

        float Likeness(Sides sides) =>
            bounds.cells.Average(cell =>
                sides.ImagesOf(new CellBox(cell, int3.one), map).All(image => map.tiles[bounds.IndexOf(image.position)] == map.tiles[bounds.IndexOf(cell)])
                    ? 1f
                    : 0f
            );
    }
}
