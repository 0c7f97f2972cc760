namespace Hollin.Tests;

public sealed class CameraTests : IDisposable
{
    readonly Engine engine = new();

    public void Dispose() => engine.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheRayThroughAPointsPixelMeetsThePoint(bool isOrthographic)
    {
        var camera = Add(isOrthographic);
        foreach (var point in new[] { new float3(0f, 0f, 0f), new float3(7f, 0f, -3f), new float3(-12f, 0f, 9f) })
        {
            Assert.True(camera.ScreenToRay(camera.WorldToScreen(point)).HitsLevel(0f, out var hit));
            Assert.InRange(math.distance(point, hit), 0f, 1e-3f);
        }
    }

    [Fact]
    public void TheViewportBeginsAtTheLowerLeftAndTheScreenAtTheUpperLeft()
    {
        var camera = Add(isOrthographic: true);
        Assert.Equal(new float2(0f, 1f), camera.ScreenToViewport(float2.zero));
        Assert.Equal(new float2(1280f, 720f), camera.ViewportToScreen(new float2(1f, 0f)));
        var right = camera.WorldToViewport(camera.right * camera.halfHeight * camera.aspect);
        Assert.Equal((1f, 0.5f, 50f), (MathF.Round(right.x, 4), MathF.Round(right.y, 4), MathF.Round(right.z, 3)));
        Assert.True(camera.WorldToViewport(camera.prop.position - camera.forward).z < 0f);
    }

    static Camera Add(bool isOrthographic)
    {
        var prop = new Sceneprop("camera") { localRotation = quaternion.Euler(60f, 30f, 0f) };
        prop.position = prop.forward * -50f;
        return prop.Add<Camera>(c => (c.isOrthographic, c.halfHeight) = (isOrthographic, 20f));
    }
}
