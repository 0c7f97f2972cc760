namespace Orrery.Gameplay;

/// <summary>The tiles of a kind of map. Maps store places in its list, so new tiles go to the end.</summary>
public sealed class TileMapPalette : ConfigAsset
{
    public struct Item
    {
        /// <summary>Shown in the workshop's list.</summary>
        [NotAuthored]
        public Sprite? sprite;

        public RuleTile? tile;
        public TileMapLayer layer;

        /// <summary>The smallest brush that paints it, in cells.</summary>
        public int2 minSize;
    }

    /// <summary>How the workshop invents a map.</summary>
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
                /// <summary>Cells with these tiles stay as they are.</summary>
                public int[] ignoreIndexes;

                /// <summary>Only cells with these tiles change; all when empty.</summary>
                public int[] containsIndexes;

                /// <summary>The tile comes where the noise is above it.</summary>
                public float generatorHeight;

                /// <summary>From 0 to 1.</summary>
                public float generatorChance;

                public int index;

                /// <summary>Put the other tile where chance was against this one.</summary>
                public bool fillOnNoChance;

                public int indexNoChance;
            }
        }
    }

    /// <summary>What the ground is painted with: a file under <c>content/look/grounds/</c>, or the shelf's own when empty.</summary>
    public string paints = "";

    public Tile? defaultTile;
    public Item[] tiles = [];
    public Generator generator;

    public static string PathOf(PaletteType type) => $"maps/palettes/{type}";

    /// <summary>False for a kind of map that looks like the first one.</summary>
    public static bool Exists(PaletteType type) => Engine.current.assets.TryLoad<TileMapPalette>(PathOf(type), typeof(TileMapPalette), out _);

    /// <summary>A kind of map without a palette of its own takes the first one's.</summary>
    public static TileMapPalette Load(PaletteType type, object owner) =>
        Engine.current.assets.TryLoad<TileMapPalette>(PathOf(type), owner, out var palette)
            ? palette!
            : Engine.current.assets.Load<TileMapPalette>(PathOf(PaletteType.Palette1), owner);

    public Tile? GetTile(int index) => tiles[index].tile;

    /// <summary>-1 for a tile of another palette, or none.</summary>
    public int GetIndex(Tile? tile) => tile == null ? -1 : Array.FindIndex(tiles, item => item.tile == tile);

    /// <summary>The tiles of a layer; indexes of other layers give none.</summary>
    /// <param name="setDefaultTile">Where the palette has no tile at all.</param>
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
