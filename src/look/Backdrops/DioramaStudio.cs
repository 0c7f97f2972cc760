namespace Hollin.Look;

/// <summary>Takes pictures of one diorama. Its ground is painted only once, since this takes longest.</summary>
public sealed class DioramaStudio : IDisposable
{
    readonly Sceneprop prop = new("Camera of places");
    readonly Camera camera;
    readonly BattlePicture picture;

    /// <param name="diorama">A file of <c>content/look/dioramas/</c>.</param>
    public DioramaStudio(string diorama)
    {
        camera = prop.Add<Camera>(static c => c.enabled = false);
        picture = new BattlePicture(camera);
        _ = new Diorama(picture, Engine.current.assets.LoadForGood<DioramaAsset>($"look/dioramas/{diorama}"));
    }

    /// <param name="centre">What the camera looks at: x, and z as y.</param>
    public Picture Take(int2 size, Hour hour, float2 centre, float halfHeight)
    {
        using var target = new RenderTarget(size.x, size.y, name: "place");
        camera.target = target;
        picture.LookAt(centre, halfHeight);
        picture.ShowHour(hour);
        camera.Draw();
        camera.target = null;
        return target.ReadPicture();
    }

    public void Dispose()
    {
        picture.Dispose();
        prop.Destroy();
    }
}
