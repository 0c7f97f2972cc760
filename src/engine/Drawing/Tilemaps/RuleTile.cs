namespace Hollin;

public enum RuleSymmetry
{
    Fixed,
    Rotated,
    MirrorX,
    MirrorY,
    MirrorBoth,
}

/// <summary>The look of a tile whose neighbours match a pattern.</summary>
public sealed class TileRule
{
    /// <summary>
    /// The surrounding cells, starting with the upper row: "#" for the same tile, "." for another one or none, "?" for any. The middle cell is the tile
    /// itself.
    /// </summary>
    public string pattern = "?????????";

    /// <summary>Also tries the pattern rotated or mirrored. The sprite is transformed in the same way.</summary>
    public RuleSymmetry symmetry;

    /// <summary>One of these sprites is selected by noise over the map, so that each cell always has the same one.</summary>
    [NotAuthored]
    public Sprite[] sprites = [];

    public float noiseScale = 0.5f;

    [NotAuthored]
    public Tessform? tessform;
}

/// <summary>A tile that depends on its eight neighbours. The first matching rule is applied. Without one, the tile's own sprite is shown.</summary>
public class RuleTile : Tile
{
    public TileRule[] rules = [];

    public override void GetTileData(int3 position, Tilemap tilemap, ref TileData data)
    {
        base.GetTileData(position, tilemap, ref data);
        foreach (var rule in rules)
        {
            if (!RuleMatches(rule, position, tilemap, ref data.transform))
                continue;
            if (rule.sprites.Length > 0)
                data.sprite = rule.sprites[
                    Math.Clamp((int)(GetPerlinValue(position, rule.noiseScale, 100000f) * rule.sprites.Length), 0, rule.sprites.Length - 1)
                ];
            data.tessform = rule.tessform ?? data.tessform;
            return;
        }
    }

    public override void RefreshTile(int3 position, Tilemap tilemap)
    {
        for (int y = -1; y <= 1; y++)
        for (int x = -1; x <= 1; x++)
            tilemap.Refresh(position + new int3(x, y, 0));
    }

    /// <param name="transform">Receives the rotation or mirroring with which the rule matches.</param>
    public virtual bool RuleMatches(TileRule rule, int3 position, Tilemap tilemap, ref float4x4 transform)
    {
        foreach (var (xx, xy, yx, yy) in Variants(rule.symmetry))
        {
            if (!Fits(rule, position, tilemap, xx, xy, yx, yy))
                continue;
            transform = new float4x4(new float4(xx, yx, 0, 0), new float4(xy, yy, 0, 0), new float4(0, 0, 1, 0), new float4(0, 0, 0, 1));
            return true;
        }
        return false;
    }

    /// <summary>Smooth noise over the map, from 0 to 1.</summary>
    protected static float GetPerlinValue(int3 position, float scale, float offset) =>
        PerlinNoise.At((position.x + offset) * scale, (position.y + offset) * scale);

    bool Fits(TileRule rule, int3 position, Tilemap tilemap, int xx, int xy, int yx, int yy)
    {
        for (int i = 0; i < 9; i++)
        {
            if (i == 4 || rule.pattern[i] == '?')
                continue;
            int x = i % 3 - 1,
                y = 1 - i / 3;
            var neighbour = tilemap.GetTile(position + new int3(xx * x + xy * y, yx * x + yy * y, 0));
            if (ReferenceEquals(neighbour, this) != (rule.pattern[i] == '#'))
                return false;
        }
        return true;
    }

    static ReadOnlySpan<(int xx, int xy, int yx, int yy)> Variants(RuleSymmetry symmetry) =>
        symmetry switch
        {
            RuleSymmetry.Rotated => rotated,
            RuleSymmetry.MirrorX => mirrored.AsSpan(0, 2),
            RuleSymmetry.MirrorY => mirroredY,
            RuleSymmetry.MirrorBoth => mirrored,
            _ => mirrored.AsSpan(0, 1),
        };

    static readonly (int, int, int, int)[] rotated = [(1, 0, 0, 1), (0, 1, -1, 0), (-1, 0, 0, -1), (0, -1, 1, 0)];
    static readonly (int, int, int, int)[] mirrored = [(1, 0, 0, 1), (-1, 0, 0, 1), (1, 0, 0, -1), (-1, 0, 0, -1)];
    static readonly (int, int, int, int)[] mirroredY = [(1, 0, 0, 1), (1, 0, 0, -1)];
}
