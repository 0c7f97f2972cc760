namespace Hollin.Look;

/// <summary>Sprites that are drawn in one call, in the order in which they were added. Empty again after each frame.</summary>
sealed class SpriteLayer : IDisposable
{
    // Far more than one picture can show: keeps a forgotten scene from growing for ever.
    const int maxCount = 16384;

    readonly VertexBuffer buffer = new(SpriteInstance.layout);
    SpriteInstance[] items = new SpriteInstance[256];

    public int count { get; private set; }

    public void Add(in SpriteInstance sprite)
    {
        if (count == maxCount)
            return;
        if (count == items.Length)
            Array.Resize(ref items, count * 2);
        items[count++] = sprite;
    }

    public ReadOnlySpan<SpriteInstance> all => items.AsSpan(0, count);

    public void Clear() => count = 0;

    public void Draw(Shader shader, Mesh quad, in DrawState state)
    {
        if (count == 0)
            return;
        buffer.Write<SpriteInstance>(items.AsSpan(0, count));
        Engine.current.gpu.DrawInstances(shader, quad, buffer, state);
    }

    public void Dispose() => buffer.Dispose();
}
