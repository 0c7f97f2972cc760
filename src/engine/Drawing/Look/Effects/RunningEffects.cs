namespace Hollin.Look;

/// <summary>
/// The effects that are playing. A sprite's place follows from the effect's age alone, so nothing is kept for each
/// sprite.
/// </summary>
sealed class RunningEffects(LookFrame frame, Sprites sprites)
{
    struct Running
    {
        public EffectAsset effect;
        public float3 at;
        public Color side;
        public float size, turn, seed, age;
    }

    const int most = 1024;

    Running[] running = new Running[32];
    int count;
    uint played;

    public void Play(EffectAsset effect, float3 at, int side, float size, float turn)
    {
        if (count == most)
            return;
        if (count == running.Length)
            Array.Resize(ref running, count * 2);
        float seed = played++ * 0.618034f % 1f;
        running[count++] = new Running { effect = effect, at = at, side = sprites.SideColor(side), size = size, turn = turn, seed = seed };
    }

    public void Advance(float seconds)
    {
        for (int i = count - 1; i >= 0; i--)
        {
            running[i].age += seconds;
            if (running[i].age >= running[i].effect.duration)
                running[i] = running[--count];
        }
        for (int i = 0; i < count; i++)
            Show(running[i]);
    }

    public void Clear() => count = 0;

    void Show(in Running it)
    {
        float age = it.age / it.effect.duration;
        if (it.effect.lightRadius > 0f)
            sprites.AddLight(it.at, it.effect.lightRadius * it.size, it.effect.lightColor ?? it.side, it.effect.lightStrength * (1f - age) * MathF.Max(frame.lamps, 0.3f), 0f);
        foreach (var layer in it.effect.layers)
            Show(it, layer, math.unlerp(layer.span.x, layer.span.y, age));
    }

    void Show(in Running it, EffectLayer layer, float age)
    {
        for (int i = 0; i < layer.count; i++)
        {
            float t = (age - i * layer.stagger) / (1f - (layer.count - 1) * layer.stagger);
            if (t is >= 0f and <= 1f)
                Show(it, layer, i, t);
        }
    }

    void Show(in Running it, EffectLayer layer, int copy, float t)
    {
        const float goldenAngle = 2.4f;
        // Fast at first, as what bursts apart is.
        float eased = 1f - (1f - t) * (1f - t);
        float angle = it.turn + it.seed * 6.283f + (layer.scattered ? copy * goldenAngle : copy * 2f * math.PI / layer.count);
        float distance = math.lerp(layer.distance.x, layer.distance.y, eased) * (layer.scattered ? MathF.Sqrt((copy + 0.5f) / layer.count) : 1f);
        float x = MathF.Cos(angle) * distance, y = MathF.Sin(angle) * distance;
        var offset = layer.flat ? new float3(x, 0, y) : new float3(x, 0, 0) + frame.view.up * y;
        var at = it.at + (layer.at + offset + new float3(0, layer.rise * eased, 0)) * it.size;
        float width = math.lerp(layer.size.x, layer.size.y, eased) * it.size;
        float turn = layer.turn * math.degToRad + (layer.pointsOutward ? angle : it.turn);
        float alpha = math.lerp(layer.alpha.x, layer.alpha.y, t * t);
        var size = new float2(width, width * layer.tallness);
        if (layer.flat)
            sprites.Flat(layer.sprite, at, size, layer.color ?? it.side, alpha, layer.cover, turn);
        else
            sprites.Air(layer.sprite, at, size, layer.color ?? it.side, alpha, layer.cover, turn);
    }
}
