namespace Hollin;

/// <summary>
/// Where the window's picture is put together if the processor draws it: the scene, and the overlay upon it. It stays, so that
/// only changes are drawn.
/// </summary>
// PERF: software renderers lay plain rectangles three times as fast into a target without depth, and copy it to the window as it
// stands when its first row is the upper one: 11 ms of processor time for a picture of 1920 x 1080 and a layer over it, not 50.
sealed class Sheet(int2 size) : IDisposable
{
    readonly RenderTarget target = new(size.x, size.y, withDepth: false, name: "sheet", isUpsideDown: true);
    readonly QuadBatch below = new();

    public int2 size => target.size;

    /// <summary>What <see cref="QuadBatch.Begin"/> needs to draw here.</summary>
    public float4x4 pixels { get; } = new(new float4(2f / size.x, 0, 0, 0), new float4(0, 2f / size.y, 0, 0), new float4(0, 0, 1, 0), new float4(-1, -1, 0, 1));

    /// <param name="scene">Null leaves it black.</param>
    /// <param name="places">Only there; null draws all.</param>
    public void Show(IGpu gpu, Texture? scene, QuadBatch overlay, ChangedPlaces? places)
    {
        gpu.SetTarget(target);
        below.Begin(pixels, DrawState.overlay with { blend = BlendMode.Opaque });
        var whole = new Rect(0, 0, size.x, size.y);
        if (scene != null)
            below.Add(scene, whole, new Rect(0, scene.height, scene.width, -scene.height), Color.white);
        else
            below.Add(null, whole, default, Color.black);
        below.EndAndKeep(places);
        overlay.EndAndKeep(places);
        gpu.ShowSheet(target);
    }

    public void Dispose()
    {
        target.Dispose();
        below.Dispose();
    }
}
