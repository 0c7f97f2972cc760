using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>Places rocks, corals, kelp and shells. The same map gives the same places.</summary>
sealed class GroundScatter(LookConfig config, GroundMap map, KindMaps kinds, GroundScatter.Place put)
{
    public delegate void Place(ModelAsset model, float2 at, float yaw, float scale, float growth);

    // Things continue around the map, since the camera sees them under the sea.
    const float margin = 65f;

    // How far things stand from the point of the grid that they belong to.
    const float jitter = 4f;

    /// <summary>Everything that can get things.</summary>
    public static Rect AreaOf(GroundMap map) => map.area.Inflate(math.max(margin, (map.surroundings - 1) * map.cellSize));

    /// <param name="part">Places at least all things in this area.</param>
    public void Run(Rect part)
    {
        part = part.Inflate(jitter);
        var near = map.area.Inflate(margin);
        StackBasalt(AreaOf(map).Intersect(part), near);
        var area = near.Intersect(part);
        const float gap = 2.1f;
        for (int row = (int)(area.y / gap); row * gap < area.yMax; row++)
        for (int column = (int)(area.x / gap); column * gap < area.xMax; column++)
            Grow(column, row, gap);
    }

    /// <summary>Hexagonal columns, side by side, higher towards the middle of the rock.</summary>
    /// <param name="near">PERF: what lies further out is only seen from far away, where a quarter of the columns, twice as wide, looks alike.</param>
    void StackBasalt(Rect all, Rect near)
    {
        const float gapX = 1.66f,
            gapZ = 1.44f,
            edge = 0.42f,
            sixth = math.PI / 6f;
        for (int row = (int)(all.y / gapZ); row * gapZ < all.yMax; row++)
        {
            for (int column = (int)(all.x / gapX); column * gapX < all.xMax; column++)
            {
                int size = near.Contains(new float2(column * gapX, row * gapZ)) ? 1 : 2;
                if (size == 2 && ((row | column) & 1) != 0)
                    continue;
                var at = new float2(column * gapX + (row & size) * gapX / 2f, row * gapZ);
                float share = kinds.ShareOf(GroundKind.Basalt, at) + (Noise.Hash(column, row) - 0.5f) * 0.16f;
                if (share < edge || map.IsClear(at, 1f))
                    continue;
                float height = 0.7f + 4.6f * (share - edge) * (1f + 0.3f * Noise.Hash(column + 5, row)) + Noise.Hash(column, row + 7) * 1.5f;
                bool isMossy = Noise.Smooth(at.x * 0.16f, at.y * 0.16f) > 0.56f;
                put((isMossy ? config.mossyColumn : config.column)!, at, sixth, size, height / size);
            }
        }
    }

    void Grow(int column, int row, float gap)
    {
        float jitterX = Noise.Hash(column, row) - 0.5f,
            jitterZ = Noise.Hash(column + 9, row) - 0.5f;
        var at = new float2(column * gap + jitterX * 1.6f, row * gap + jitterZ * 1.6f);
        if (map.IsClear(at, 0.4f) || kinds.ShareOf(GroundKind.Pool, at) > 0.2f || kinds.ShareOf(GroundKind.Basalt, at) > 0.4f)
            return;
        float chance = Noise.Hash(column, row + 3);
        foreach (var thing in config.scattered)
        {
            if (!Fits(thing, at))
                continue;
            if (chance < thing.share)
            {
                float scale = math.lerp(thing.size.x, thing.size.y, Noise.Hash(column, row + 8));
                put(thing.model!, at, Noise.Hash(column + 1, row) * MathF.Tau, scale, 1f);
                return;
            }
            chance -= thing.share;
        }
    }

    bool Fits(Scattering thing, float2 at)
    {
        if (thing.on != GroundKind.Sand)
            return kinds.ShareOf(thing.on, at) > thing.ground;
        return kinds.ShareOf(GroundKind.Paving, at) <= 0.3f && kinds.ShareOf(GroundKind.Coral, at) <= 0.34f && kinds.ShareOf(GroundKind.Kelp, at) <= 0.45f;
    }
}
