namespace Hollin.Tests.Maths;

public sealed class MathsTests
{
    [Fact]
    public void OwnTrigonometryAgreesWithTheTrueValues()
    {
        for (double x = -400; x < 400; x += 0.0371)
        {
            Assert.Equal(Math.Sin(x), ExactMath.Sin(x), 1e-14);
            Assert.Equal(Math.Cos(x), ExactMath.Cos(x), 1e-14);
            Assert.Equal(Math.Atan2(x, -1.7), ExactMath.Atan2(x, -1.7), 1e-14);
            Assert.Equal(1, ExactMath.Exp(x) / Math.Exp(x), 1e-13);
            Assert.Equal(x, ExactMath.Log(Math.Exp(x)), 1e-12);
        }
        Assert.Equal(Math.Acos(-0.999), ExactMath.Acos(-0.999), 1e-14);
        Assert.Equal(49, ExactMath.Pow(-7, 2));
        Assert.True(double.IsNaN(ExactMath.Pow(-7, 0.5)));
    }

    [Theory]
    [InlineData(20, 130, 300)]
    [InlineData(350, 0, 10)]
    [InlineData(0, 359, 0)]
    public void EulerAnglesSurviveTheQuaternion(float x, float y, float z)
    {
        var back = quaternion.Euler(x, y, z).eulerAngles;
        Assert.Equal(0, math.distance(new float3(x, y, z), back), 1e-3f);
    }

    [Theory]
    [InlineData(90, 40, 300)]
    [InlineData(270, 177, 272)]
    [InlineData(269.9f, 10, 200)]
    public void LookingStraightUpOrDownKeepsTheRotation(float x, float y, float z)
    {
        var turn = quaternion.Euler(x, y, z);
        var back = quaternion.Euler(turn.eulerAngles);
        Assert.Equal(0, math.distance(turn * float3.forward, back * float3.forward), 2e-3f);
        Assert.Equal(0, math.distance(turn * float3.right, back * float3.right), 2e-3f);
    }

    [Fact]
    public void EveryEasingStartsAtZeroAndEndsAtOne()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, Easing.Evaluate(ease, 0.00001f), 0.01f);
            Assert.Equal(1, Easing.Evaluate(ease, 0.99999f), 0.01f);
        }
        Assert.Equal(0.25f, Easing.Evaluate(Ease.InQuad, 0.5f));
        Assert.Equal(0.75f, Easing.Evaluate(Ease.OutQuad, 0.5f));
    }

    [Theory]
    [InlineData(0.2f, 0.9f, 0.4f)]
    [InlineData(1f, 0f, 0.5f)]
    [InlineData(0.1f, 0.1f, 0.7f)]
    [InlineData(0.3f, 0.3f, 0.3f)]
    public void HueSaturationAndBrightnessGiveTheColourBack(float r, float g, float b)
    {
        var (hue, saturation, brightness) = new Color(r, g, b).ToHsv();
        var back = Color.FromHsv(hue, saturation, brightness);
        Assert.Equal(0, math.distance(new float3(r, g, b), new float3(back.r, back.g, back.b)), 1e-5f);
    }
}
