using Hollin;
using Xunit;

namespace Loam.ECS.Tests;

public sealed class MathsTests
{
    [Fact]
    public void SpiralVisitsItsCellsInOrder()
    {
        int2[] cells =
        [
            new(0, 0),
            new(1, -1),
            new(1, 0),
            new(1, 1),
            new(0, 1),
            new(-1, 1),
            new(-1, 0),
            new(-1, -1),
            new(-1, -2),
            new(0, -2),
            new(1, -2),
            new(2, -2),
            new(2, -1),
            new(2, 0),
            new(2, 1),
            new(2, 2),
            new(1, 2),
            new(0, 2),
            new(-1, 2),
            new(-2, 2),
            new(-2, 1),
            new(-2, 0),
            new(-2, -1),
            new(-2, -2),
            new(-2, -3),
        ];
        Assert.Equal(cells, Enumerable.Range(0, cells.Length).Select(i => MathUtils.GetSpiralPointByIndex(default(int2), i)));
        Assert.Equal(new float3(12f, 5f, 8f), MathUtils.GetSpiralPointByIndex(new float3(10f, 5f, 10f), 1, 2f));
    }

    [Fact]
    public void AnglesAreExactWhereTheyMatter()
    {
        Assert.Equal(90f, VecMath.Angle(new float2(1f, 0f), new float2(0f, 1f)));
        Assert.Equal(0f, VecMath.Angle(new float2(1f, 0f), float2.zero));
        Assert.Equal(0f, VecMath.Angle(new float2(3f, 4f), new float2(3f, 4f)));
        Assert.Equal(180f, VecMath.Angle(new float2(3f, 4f), new float2(-3f, -4f)));
    }

    [Fact]
    public void RotateTowardsTurnsAndStretches()
    {
        var turned = VecMath.RotateTowards(new float3(1f, 0f, 0f), new float3(0f, 0f, 2f), 0.1f, 0.5f);
        Assert.Equal(1.5f, turned.length, 5);
        Assert.Equal(0.1f, math.atan2(turned.z, turned.x), 5);

        var opposite = VecMath.RotateTowards(new float3(1f, 0f, 0f), new float3(-1f, 0f, 0f), 0.1f, 0f);
        Assert.Equal(0.1f, math.acos(opposite.x), 4);
        Assert.Equal(new float3(0f, 0f, 2f), VecMath.RotateTowards(new float3(0f, 0f, 1f), new float3(0f, 0f, 2f), 0.1f, 5f));
        // NaN means no limit.
        Assert.Equal(2f, VecMath.RotateTowards(new float3(1f, 0f, 0f), new float3(0f, 0f, 2f), 0.1f, float.NaN).length, 5);
    }

    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(1, 1, 1)]
    [InlineData(1, 0, 2)]
    [InlineData(0, -1, 4)]
    [InlineData(-1, 0, 6)]
    [InlineData(-1, 1, 7)]
    public void OrientationsRunClockwiseFromTheTop(float x, float y, int expected)
    {
        int orientation = -1;
        MathUtils.GetOrientation(ref orientation, new float2(x, y));
        Assert.Equal((expected, expected), (orientation, MathUtils.GetOrientation(new float2(x, y))));
    }

    [Theory]
    [InlineData(90, 44, true)]
    [InlineData(90, 46, false)]
    [InlineData(0, 180, true)]
    public void ConeIsMeasuredByItsFullOpening(float cone, float degreesOff, bool inside)
    {
        var target = new float2(math.cos(degreesOff * math.degToRad), math.sin(degreesOff * math.degToRad));
        Assert.Equal(inside, MathUtils.IsTargetInCone(new float2(5f, 5f), new float2(2f, 0f), new float2(5f, 5f) + target * 3f, cone));
    }

    /// <summary>Peers with other versions of the program must draw the same numbers, so these are written down.</summary>
    [Fact]
    public void RandomNumbersNeverChange()
    {
        uint state = 0;
        RandomUtils.SetSeed(ref state, 1);
        Assert.Equal(270369u, state);
        int whole = RandomUtils.GetRandomRange(ref state, -1000, 1000);
        float part = RandomUtils.GetRandomValue(ref state);
        var point = RandomUtils.GetRandomInSphere(ref state, float3.one, 2f);
        Assert.Equal("-969 0.07161856 (1.0691996, 1.07478, 1.0844877) 2005365029", FormattableString.Invariant($"{whole} {part} {point} {state}"));
    }

    [Theory]
    [InlineData(10, 1)]
    [InlineData(11, 2)]
    [InlineData(128, 2)]
    [InlineData(192, 3)]
    public void BatchesGrowWithTheCount(int count, int batch) => Assert.Equal(batch, MathUtils.GetScheduleBatchCount(count));
}
