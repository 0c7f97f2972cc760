namespace Hollin.Tests;

public sealed class CurveTests
{
    [Theory]
    [InlineData(-1f, 2f)]
    [InlineData(0.25f, 2.5f)]
    [InlineData(0.5f, 3f)]
    [InlineData(9f, 0f)]
    public void StraightCurveKeepsItsEndsAndBlendsBetween(float time, float expected) =>
        Assert.Equal(expected, new Curve(new CurveKey(0f, 2f), new CurveKey(0.5f, 3f), new CurveKey(1f, 0f)).Evaluate(time), 5);

    [Fact]
    public void SmoothCurveNeverLeavesItsKeysValues()
    {
        var curve = new Curve(new CurveKey(0f, 0f), new CurveKey(0.1f, 1f), new CurveKey(0.6f, 1f), new CurveKey(1f, 0f)) { isSmooth = true };
        for (float t = 0f; t <= 1f; t += 0.01f)
            Assert.InRange(curve.Evaluate(t), -1e-5f, 1f + 1e-5f);
    }
}
