using Hollin;

namespace Orrery.Console;

/// <summary>Shows emitters of each shape, and additive light next to opaque smoke.</summary>
static class GalleryParticles
{
    public static void Fill(float z) =>
        GalleryShelf.Fill(
            z,
            (
                "Fountain",
                static at =>
                    Add(
                        at,
                        new ParticleSettings
                        {
                            isLooping = true,
                            rate = 60f,
                            lifetime = new float2(1f, 1.4f),
                            speed = new float2(8f, 11f),
                            size = new float2(0.4f, 0.9f),
                            radius = 0.3f,
                            coneDegrees = 15f,
                            force = new float3(0f, -14f, 0f),
                            startColor = new Gradient(Color.Hex("57D6C6"), Color.Hex("ECF9F2")),
                        }
                    )
            ),
            (
                "Smoke",
                static at =>
                    Add(
                        at,
                        new ParticleSettings
                        {
                            isLooping = true,
                            rate = 12f,
                            lifetime = new float2(2f, 3f),
                            speed = new float2(1.5f, 2.5f),
                            size = new float2(3f, 4.5f),
                            drag = 0.3f,
                            startColor = new Gradient(Color.Hex("6F687C"), Color.Hex("A49CAC")),
                            colorOverLife = fadingInAndOut,
                            sizeOverLife = Curve.Line(0.5f, 1.5f),
                        }
                    )
            ),
            (
                "Sparks",
                static at =>
                    Add(
                        at,
                        new ParticleSettings
                        {
                            isLooping = true,
                            rate = 0f,
                            bursts = [new ParticleBurst(0f, 30), new ParticleBurst(0.5f, 30)],
                            lifetime = new float2(0.5f, 0.9f),
                            speed = new float2(5f, 12f),
                            drag = 2f,
                            size = new float2(0.3f, 0.5f),
                            shape = EmitterShape.Ball,
                            radius = 0.1f,
                            stretch = 0.12f,
                            cover = 0f,
                            startColor = new Gradient(Color.Hex("FFC36B"), Color.Hex("FFE9A8")),
                            colorOverLife = new Gradient(Color.white, Color.white.WithAlpha(0f)),
                        }
                    )
            ),
            (
                "Rain",
                static at =>
                    Add(
                        at + float3.up * 6f,
                        new ParticleSettings
                        {
                            isLooping = true,
                            rate = 80f,
                            shape = EmitterShape.Box,
                            boxSize = new float3(8f, 0f, 4f),
                            speed = new float2(-15f, -12f),
                            lifetime = new float2(0.5f, 0.5f),
                            size = new float2(0.15f, 0.25f),
                            stretch = 0.08f,
                            startColor = new Gradient(Color.Hex("ECF9F2")),
                        }
                    )
            ),
            (
                "Motes of light",
                static at =>
                    Add(
                        at,
                        new ParticleSettings
                        {
                            isLooping = true,
                            rate = 15f,
                            shape = EmitterShape.Disc,
                            radius = 3.5f,
                            speed = new float2(0.3f, 1f),
                            lifetime = new float2(2f, 3f),
                            size = new float2(0.8f, 1.6f),
                            cover = 0f,
                            startColor = new Gradient(Color.Hex("4E8F78")),
                            colorOverLife = fadingInAndOut,
                        }
                    )
            )
        );

    static readonly Gradient fadingInAndOut = new(Color.white.WithAlpha(0f), Color.white, Color.white.WithAlpha(0f));

    static void Add(float3 at, ParticleSettings settings) => new Sceneprop("Particles") { position = at }.Add<ParticleSystem>(p => p.settings = settings);
}
