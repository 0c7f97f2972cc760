namespace Hollin.Navigation;

// Removes ground that is enclosed by obstacles within the tile and too small.
sealed partial class TileBuilder
{
    int[] regionOf = new int[64];
    double[] regionSize = new double[64];

    void CloseSmallRegions(double minSize, MeshTile tile)
    {
        if (regionOf.Length < tile.polygonCount)
        {
            regionOf = new int[tile.polygons.Length];
            regionSize = new double[tile.polygons.Length];
        }
        for (int i = 0; i < tile.polygonCount; i++)
            (regionOf[i], regionSize[i]) = (i, 0);
        for (int i = 0; i < tile.portalCount; i++)
        {
            int a = RegionOf(tile.portalOwners[i]),
                b = RegionOf(tile.portals[i].target);
            regionOf[Math.Max(a, b)] = Math.Min(a, b);
        }
        for (int i = 0; i < tile.polygonCount; i++)
            regionSize[RegionOf(i)] += SizeOf(tile, tile.polygons[i]);
        for (int i = 0; i < tile.polygonCount; i++)
            if (regionSize[RegionOf(i)] < minSize)
                tile.polygons[i].area = Nothing;
    }

    int RegionOf(int polygon)
    {
        while (regionOf[polygon] != polygon)
            polygon = regionOf[polygon] = regionOf[regionOf[polygon]];
        return polygon;
    }

    // Ground at the tile's border may continue behind it.
    double SizeOf(MeshTile tile, in Polygon polygon)
    {
        if (polygon.minX == minX || polygon.maxX == maxX || polygon.minZ == minZ || polygon.maxZ == maxZ)
            return double.PositiveInfinity;
        double size = 0;
        var corners = tile.vertices.AsSpan(polygon.first, polygon.count);
        for (int k = 2; k < corners.Length; k++)
            size += Grid.Side(corners[0], corners[k - 1], corners[k].x, corners[k].y) * 0.5;
        return size;
    }
}
