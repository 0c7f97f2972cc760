using Hollin.Modelling;

namespace Hollin.Look.Tests;

public sealed class GroundPlanTests
{
    /// <summary>Otherwise the workshop would show another ground than the battle on the same map.</summary>
    [Theory]
    [InlineData(20)]
    [InlineData(100)]
    public void AChangedMapIsPlannedLikeANewOne(int width)
    {
        using var engine = new Engine();
        LookFiles.Register(engine.assets);
        var config = engine.assets.LoadLook();
        var wreck = engine.assets.LoadForGood<ModelAsset>("things/wreck");
        var random = new Random(width);
        var map = new GroundMap(width, width / 2, 5f);
        var changed = new GroundPlan(config, map);
        for (int step = 0; step < 30; step++)
        {
            // Some of them at the map's edge, or outside.
            var (x, y, kind) = (random.Next(-4, width), random.Next(-4, width / 2), (GroundKind)random.Next(6));
            for (int i = 0; i < 16; i++)
                map[x + i % 4, y + i / 4] = kind;
            var at = new float2(random.Next(-width, width), random.Next(-width, width));
            if (step % 5 == 0)
                map.landmarks.Add(new GroundMap.Landmark(wreck, at, 1f, 1.15f));
            else if (step % 5 == 4)
                map.landmarks.RemoveAt(0);
            else
                map.clearings.Add(new GroundMap.Clearing(at, 5f));
            changed = new GroundPlan(config, map, changed);
        }

        var expected = new GroundPlan(config, map);
        Assert.Equal(expected.things.ToHashSet(), changed.things.ToHashSet());
        Assert.Equal(expected.grass.ToHashSet(), changed.grass.ToHashSet());
        Assert.Equal(expected.things.Count, changed.things.Count);
        Assert.Equal(expected.kinds.packedShares, changed.kinds.packedShares);
        Assert.Empty(new GroundPlan(config, map, changed).changes!);
    }
}
