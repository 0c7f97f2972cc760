namespace Hollin;

public sealed partial class Drawing
{
    readonly List<Renderer> renderers = [];
    ulong[] keys = new ulong[256];
    Renderer[] visible = new Renderer[256];
    DrawContext? context;

    public StandardMaterials materials => field ??= new StandardMaterials();
    public StandardMeshes meshes => field ??= new StandardMeshes();

    internal LabelAtlas labels => field ??= new LabelAtlas(engine.painting);

    /// <summary>A white disc that becomes transparent towards its edge.</summary>
    public Texture softDisc => field ??= MakeSoftDisc(64);

    internal void Add(Renderer renderer)
    {
        renderer.listIndex = renderers.Count;
        renderers.Add(renderer);
    }

    internal void Remove(Renderer renderer)
    {
        if (renderer.listIndex < 0)
            return;
        var last = renderers[^1];
        renderers[renderer.listIndex] = last;
        last.listIndex = renderer.listIndex;
        renderers.RemoveAt(renderers.Count - 1);
        renderer.listIndex = -1;
    }

    /// <summary>
    /// Draws the renderers of some layers immediately, for code that draws the rest of the picture itself. Remove these layers from the camera's <see
    /// cref="Camera.layerMask"/>, or they are drawn a second time.
    /// </summary>
    /// <param name="quads">For lines and sprites without a material.</param>
    public void DrawLayers(Camera camera, uint layers, in DrawState quads)
    {
        if (renderers.Count == 0)
            return;
        context ??= new DrawContext(engine.gpu);
        context.Begin(camera, quads);
        int count = CollectVisible(camera, layers);
        Array.Sort(keys, visible, 0, count);
        for (int i = 0; i < count; i++)
            visible[i].Draw(context);
        context.End();
        Array.Clear(visible, 0, count);
    }

    /// <summary>Calls the visitor with the centre and radius of each renderer on these layers.</summary>
    public void FindReaches(uint layers, Action<float3, float> visit)
    {
        foreach (var renderer in renderers)
        {
            if ((layers >> renderer.prop.layer & 1) == 0)
                continue;
            renderer.GetReach(out var center, out float radius);
            visit(center, radius);
        }
    }

    int CollectVisible(Camera camera, uint layers)
    {
        if (keys.Length < renderers.Count)
        {
            keys = new ulong[renderers.Count * 2];
            visible = new Renderer[renderers.Count * 2];
        }
        int count = 0;
        float span = camera.far - camera.near;
        foreach (var renderer in renderers)
        {
            if ((layers >> renderer.prop.layer & 1) == 0)
                continue;
            renderer.GetReach(out var center, out float radius);
            if (!context!.Sees(center, radius))
                continue;
            keys[count] = KeyOf(renderer, (context.DepthOf(center) - camera.near) / span);
            visible[count++] = renderer;
        }
        return count;
    }

    // From the highest bit: transparent (1), sorting order (16), group or distance (24), age (23).
    static ulong KeyOf(Renderer renderer, float depth)
    {
        ulong order = (ulong)(math.clamp(renderer.sortingOrder, short.MinValue, short.MaxValue) - short.MinValue);
        ulong age = (ulong)renderer.number & 0x7FFFFF;
        if (!renderer.isTransparent)
            return order << 47 | (ulong)(renderer.groupNumber & 0xFFFFFF) << 23 | age;
        ulong nearness = (ulong)((1f - math.saturate(depth)) * 0xFFFFFF);
        return 1UL << 63 | order << 47 | nearness << 23 | age;
    }

    static Texture MakeSoftDisc(int size)
    {
        var pixels = new byte[size * size * 4];
        for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++)
        {
            var from = new float2(x + 0.5f, y + 0.5f) / (size * 0.5f) - new float2(1f, 1f);
            float inside = math.saturate(1f - from.length);
            pixels.AsSpan((y * size + x) * 4, 4).Fill((byte)(inside * inside * (3f - 2f * inside) * 255f));
        }
        return new Texture(size, size, pixels, name: "soft disc");
    }
}
