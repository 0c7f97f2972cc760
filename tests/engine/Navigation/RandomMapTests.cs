using Hollin.Navigation;

namespace Hollin.Tests.Navigation;

public sealed class RandomMapTests
{
    // Obstacles lie on a grid of 1/64 unit, so a way may differ from the exact one by that much at each side.
    const double Rounding = 0.03;

    [Theory]
    [InlineData(1, 12, false)]
    [InlineData(2, 30, false)]
    [InlineData(3, 60, false)]
    [InlineData(4, 12, true)]
    [InlineData(5, 30, true)]
    [InlineData(6, 60, true)]
    public void PathsExistWhereTheyShouldAndAreShort(int firstSeed, int boxes, bool turned)
    {
        for (int seed = firstSeed * 100; seed < firstSeed * 100 + 5; seed++)
        {
            var map = new RandomMap(seed, boxes, turned);
            var mesh = MeshOf(map);
            for (int i = 0; i < 6; i++)
            {
                float3 from = FreePoint(map),
                    to = FreePoint(map);
                var path = mesh.Path(mesh.Map(from.x, from.z), mesh.Map(to.x, to.z), out var status);
                string place = $"seed {seed}, {from} to {to}, {status}: {string.Join(" ", path)}";
                Assert.True((status & NavMeshStatus.Success) != 0, place);
                bool isWhole = (status & NavMeshStatus.PartialResult) == 0;
                // Complete paths are checked leg by leg below. Missing ones need a flood fill, whose cells can slip past two touching corners.
                if (!isWhole && map.IsConnected(from, to, RandomMap.Radius + 0.07))
                    Assert.Fail($"A path is missing: {place}");
                for (int k = 1; k < path.Count; k++)
                    Assert.True(
                        map.IsClear((path[k - 1].x, path[k - 1].z), (path[k].x, path[k].z), RandomMap.Radius - Rounding),
                        $"Leg {k} cuts an obstacle: {place}"
                    );
                double shortest = map.ShortestLength(from, to, RandomMap.Radius + Rounding);
                if (isWhole && !double.IsInfinity(shortest))
                    Assert.True(NavMeshFixture.Length(path) <= shortest * 1.03 + 0.1, $"{NavMeshFixture.Length(path)} in place of {shortest}: {place}");
            }
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheMeshDependsOnTheObstaclesAndNotOnItsPast(bool turned)
    {
        var map = new RandomMap(7, 40, turned);
        var mesh = MeshOf(map);
        for (int round = 0; round < 30; round++)
        {
            int at = map.random.Next(map.boxes.Count);
            map.boxes[at] = map.NewBox(turned);
            mesh.sources[at + 1] = SourceOf(map.boxes[at]);
            Assert.True(mesh.Update());
            Assert.False(mesh.Update());

            var shuffled = MeshOf(map, shuffle: true);
            Assert.Equal(Triangles(shuffled.data), Triangles(mesh.data));
            float3 from = FreePoint(map),
                to = FreePoint(map);
            Assert.Equal(
                shuffled.Path(shuffled.Map(from.x, from.z), shuffled.Map(to.x, to.z), out _),
                mesh.Path(mesh.Map(from.x, from.z), mesh.Map(to.x, to.z), out _)
            );
        }
    }

    static NavMeshFixture MeshOf(RandomMap map, bool shuffle = false)
    {
        var mesh = new NavMeshFixture(RandomMap.Width, RandomMap.Depth, RandomMap.Radius);
        mesh.sources.AddRange(map.boxes.Select(SourceOf));
        if (shuffle)
            map.random.Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(mesh.sources));
        mesh.Update();
        return mesh;
    }

    static NavMeshSource SourceOf(RandomMap.Box b) =>
        NavMeshSource.Box(new float3(b.x, 0, b.z), quaternion.Euler(0, b.degrees, 0), new float3(b.width, 2, b.depth), NavMeshSource.NotWalkable);

    static float3 FreePoint(RandomMap map)
    {
        while (true)
        {
            var p = new float3(map.Next(RandomMap.Width), 0, map.Next(RandomMap.Depth));
            if (map.IsFree(p.x, p.z, RandomMap.Radius + 0.1))
                return p;
        }
    }

    static List<float3> Triangles(NavMeshData data)
    {
        var vertices = new List<float3>();
        data.Triangulate(vertices, [], []);
        return vertices;
    }
}
