using Hollin;

namespace Orrery.Console;

/// <summary>Each shape of emitter, and light beside covering smoke.</summary>
static class GalleryParticles
{
    public static void Fill()
    {
        Add("Fountain", -14f, new ParticleSettings
        {
            isLooping = true, rate = 60f, lifetime = new float2(1f, 1.4f), speed = new float2(5f, 7f), size = new float2(0.2f, 0.5f),
            radius = 0.2f, coneDegrees = 15f, force = new float3(0f, -9f, 0f), startColor = new Gradient(Color.Hex("57D6C6"), Color.Hex("ECF9F2")),
        });
        Add("Smoke", -9f, new ParticleSettings
        {
            isLooping = true, rate = 12f, lifetime = new float2(2f, 3f), speed = new float2(0.8f, 1.4f), size = new float2(1.5f, 2.5f), drag = 0.3f,
            startColor = new Gradient(Color.Hex("6F687C"), Color.Hex("A49CAC")), colorOverLife = new Gradient(Color.white.WithAlpha(0f), Color.white, Color.white.WithAlpha(0f)),
            sizeOverLife = Curve.Line(0.5f, 1.5f),
        });
        Add("Sparks", -3f, new ParticleSettings
        {
            isLooping = true, rate = 0f, bursts = [new ParticleBurst(0f, 40)], lifetime = new float2(0.4f, 0.8f), speed = new float2(3f, 8f), drag = 2f,
            size = new float2(0.15f, 0.3f), shape = EmitterShape.Ball, radius = 0.1f, stretch = 0.12f, cover = 0f,
            startColor = new Gradient(Color.Hex("FFC36B"), Color.Hex("FFE9A8")), colorOverLife = new Gradient(Color.white, Color.white.WithAlpha(0f)),
        });
        Add("Rain", 4f, new ParticleSettings
        {
            isLooping = true, rate = 80f, shape = EmitterShape.Box, boxSize = new float3(5f, 0f, 3f), speed = new float2(-9f, -8f), lifetime = new float2(0.5f, 0.5f),
            size = new float2(0.08f, 0.12f), stretch = 0.08f, startColor = new Gradient(Color.Hex("A8C0C2")),
        }).prop.position += float3.up * 4f;
        Add("Motes", 11f, new ParticleSettings
        {
            isLooping = true, rate = 15f, shape = EmitterShape.Disc, radius = 2.5f, speed = new float2(0.2f, 0.6f), lifetime = new float2(2f, 3f),
            size = new float2(0.4f, 0.8f), cover = 0f, startColor = new Gradient(Color.Hex("8DF5CF")), colorOverLife = new Gradient(Color.white.WithAlpha(0f), Color.white, Color.white.WithAlpha(0f)),
        });
    }

    static ParticleSystem Add(string name, float x, ParticleSettings settings)
        => new Sceneprop(name) { position = new float3(x, 0f, -3f) }.Add<ParticleSystem>(p => p.settings = settings);
}
