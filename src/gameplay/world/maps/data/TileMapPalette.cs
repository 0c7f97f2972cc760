namespace Orrery.Gameplay;

/// <summary>The tiles for a type of map. Maps store indices in this list, so new tiles must be added at the end.</summary>
public sealed class TileMapPalette : ConfigAsset
{
    public struct Item
    {
        /// <summary>Shown in the workshop's list.</summary>
        [NotAuthored]
        public Sprite? sprite;

        public RuleTile? tile;
        public TileMapLayer layer;

        /// <summary>The minimum brush size for this tile, in cells.</summary>
        public int2 minSize;
    }

    /// <summary>Settings with which the workshop generates a random map.</summary>
    public struct Generator
    {
        public Iteration[] iterations,
            zoneIterations,
            roadIterations;

        public struct Iteration
        {
            public bool enabled;
            public GenItem[] items;
            public float noiseScaleX,
                noiseScaleY;

            public struct GenItem
            {
                /// <summary>Cells with these tiles aren't changed.</summary>
                public int[] ignoreIndexes;

                /// <summary>Only cells with these tiles are changed; empty for all cells.</summary>
                public int[] containsIndexes;

                /// <summary>The tile is placed where the noise is above this value.</summary>
                public float generatorHeight;

                /// <summary>Probability from 0 to 1.</summary>
                public float generatorChance;

                public int index;

                /// <summary>Places the other tile where this one wasn't chosen because of its probability.</summary>
                public bool fillOnNoChance;

                public int indexNoChance;
            }
        }
    }

    /// <summary>The file under <c>content/look/grounds/</c> with which the ground is painted. If empty, the default one is used.</summary>
    public string paints = "";

    public Tile? defaultTile;
    public Item[] tiles = [];
    public Generator generator;

    public static string PathOf(PaletteType type) => $"maps/palettes/{type}";

    /// <summary>Returns false if this type of map uses the palette of the first type.</summary>
    public static bool Exists(PaletteType type) => Engine.current.assets.TryLoad<TileMapPalette>(PathOf(type), typeof(TileMapPalette), out _);

    /// <summary>Loads the palette. Types without their own palette use that of the first type.</summary>
    public static TileMapPalette Load(PaletteType type, object owner) =>
        Engine.current.assets.TryLoad<TileMapPalette>(PathOf(type), owner, out var palette)
            ? palette!
            : Engine.current.assets.Load<TileMapPalette>(PathOf(PaletteType.Palette1), owner);

    public Tile? GetTile(int index) => tiles[index].tile;

    /// <summary>Returns -1 for a tile of another palette, or for null.</summary>
    public int GetIndex(Tile? tile) => tile == null ? -1 : Array.FindIndex(tiles, item => item.tile == tile);

    /// <summary>Returns the tiles of a layer. Indices that belong to other layers become null.</summary>
    /// <param name="setDefaultTile">Uses the default tile for indices that aren't in the palette.</param>
    public Tile?[] GetArray(int[] indexes, TileMapLayer layer, bool setDefaultTile)
    {
        var array = new Tile?[indexes.Length];
        for (int i = 0; i < indexes.Length; i++)
        {
            if ((uint)indexes[i] >= (uint)tiles.Length)
                array[i] = setDefaultTile ? defaultTile : null;
            else if (tiles[indexes[i]].layer == layer)
                array[i] = tiles[indexes[i]].tile;
        }
        return array;
    }

    public int[] GetArray(Tile?[] array) => Array.ConvertAll(array, GetIndex);
}
