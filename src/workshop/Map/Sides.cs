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
    const float alike = 0.75f;

    // In cells.
    const float samePlace = 0.5f;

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

    /// <summary>By side, what stands where that image of the unit lies: itself at first, and null where nothing does.</summary>
    public static MapData.Unit?[] ImagesOf(this Sides sides, MapData.Unit unit, MapData map)
    {
        var place = PlaceOf(unit);
        return [unit, .. flips[(int)sides].Skip(1).Select(flip => FindAt(Flip(place, flip, map)))];

        MapData.Unit? FindAt(float2 at) => map.allUnits.FirstOrDefault(one => one != unit && (PlaceOf(one) - at).lengthSquared < samePlace * samePlace);
    }

    /// <summary>Takes a unit away, and its images.</summary>
    public static void Remove(this Sides sides, MapData.Unit unit, MapData map)
    {
        var gone = sides.ImagesOf(unit, map);
        foreach (var units in map.zones.Select(static zone => zone.units).Prepend(map.units))
            units.RemoveAll(gone.Contains);
    }

    /// <summary>Whose the image of a player's building is: whoever has his hall where the image of the player's own hall lies.</summary>
    public static Player OwnerOn(this Sides sides, int side, Player owner, MapData map)
    {
        if (side == 0 || owner == Player.Neutral)
            return owner;
        MapData.Unit[] halls = [.. map.allUnits.Where(static unit => unit.unitType == UnitType.MainBase)];
        // Before there are any, as files of maps count them: 1 faces 2, and 3 faces 4.
        if (halls.Length < 2 || Array.Find(halls, hall => hall.owner == owner) is not { } own)
            return (Player)(((int)owner - 1 ^ side) + 1);
        var image = Flip(PlaceOf(own), flips[(int)sides][side], map);
        return halls.MinBy(hall => (PlaceOf(hall) - image).lengthSquared)!.owner;
    }

    // In cells from the corner of cell 0, 0.
    static float2 PlaceOf(MapData.Unit unit) => new float2(unit.position.x + 0.5f, unit.position.y + 0.5f) + unit.offset;

    static float2 Flip(float2 place, (bool x, bool y) flip, MapData map)
    {
        var bounds = map.GetBounds(TileMapBorder.None);
        var ends = bounds.min + bounds.max;
        return new float2(flip.x ? ends.x - place.x : place.x, flip.y ? ends.y - place.y : place.y);
    }

    /// <summary>How the map's own ground lies; one side when it is bare or different everywhere.</summary>
    public static Sides SidesOf(MapData map)
    {
        var bounds = map.GetBounds(TileMapBorder.None);
        // The commonest ground is alike by chance.
        int common = map.tiles.CountBy(static tile => tile).MaxBy(static count => count.Value).Key;
        CellBox[] told = [.. bounds.cells.Where(cell => map.tiles[bounds.IndexOf(cell)] != common).Select(static cell => new CellBox(cell, int3.one))];
        if (told.Length == 0)
            return Sides.One;
        float best = Enumerable.Range(1, 3).Max(sides => Likeness((Sides)sides));
        // Whatever is alike in all quarters is alike in halves too.
        return best < alike ? Sides.One
            : Likeness(Sides.All) >= alike ? Sides.All
            : Likeness(Sides.Turned) >= best ? Sides.Turned
            : Sides.Mirrored;

        float Likeness(Sides sides) =>
            told.Average(cell =>
                sides.ImagesOf(cell, map).All(image => map.tiles[bounds.IndexOf(image.position)] == map.tiles[bounds.IndexOf(cell.position)]) ? 1f : 0f
            );
    }
}
