/*
 * Gives new particles their random starting values. SpawnParticle takes the next free slot, lets
 * Place choose a position and direction in the object's space, and converts both to world space
 * unless the settings are local. All randomness comes from Next, whose state Restart seeds, so the
 * order of the draws is part of the result: adding or swapping one changes what a given seed
 * produces.
 */
namespace Hollin;

public sealed partial class ParticleSystem
{
    void SpawnParticle()
    {
        if (liveCount >= settings.maxParticles)
            return;
        // Doubling works because the array starts with 16 slots and never shrinks.
        if (liveCount == particles.Length)
            Array.Resize(ref particles, liveCount * 2);
        ref var particle = ref particles[liveCount++];
        // The slot may still hold a dead particle, and age is not set below.
        particle = default;
        Place(out particle.position, out var direction);
        particle.velocity = direction * Between(settings.speed);
        particle.lifetime = Between(settings.lifetime);
        particle.size = Between(settings.size);
        particle.degrees = Between(settings.angle);
        particle.spin = Between(settings.spin);
        particle.color = settings.startColor.Evaluate(Next());
        if (settings.isLocal)
            return;
        particle.position = prop.localToWorld.TransformPoint(particle.position);
        // Only the rotation is applied, so the object's scale doesn't change the speed.
        particle.velocity = prop.rotation * particle.velocity;
    }

    void Place(out float3 position, out float3 direction)
    {
        position = float3.zero;
        direction = float3.up;
        switch (settings.shape)
        {
            case EmitterShape.Disc:
                position = OnDisc() * settings.radius;
                break;
            case EmitterShape.Cone:
                var foot = OnDisc();
                position = foot * settings.radius;
                // The foot is at most 1 long here, so particles at the rim lean by the full
                // coneDegrees and those in the middle fly straight up.
                direction = math.normalize(float3.up + foot * math.tan(settings.coneDegrees * math.degToRad));
                break;
            case EmitterShape.Ball:
                float height = Next() * 2f - 1f,
                    turn = Next() * 2f * MathF.PI,
                    around = MathF.Sqrt(1f - height * height);
                direction = new float3(MathF.Cos(turn) * around, height, MathF.Sin(turn) * around);
                // The cube root fills the volume evenly: a draw of 0.125 gives half the radius,
                // which encloses an eighth of the ball.
                position = direction * (settings.radius * MathF.Cbrt(Next()));
                break;
            case EmitterShape.Box:
                position = new float3(Next() - 0.5f, Next() - 0.5f, Next() - 0.5f) * settings.boxSize;
                break;
        }
    }

    float3 OnDisc()
    {
        // The square root fills the area evenly: a draw of 0.25 gives half the radius, which
        // encloses a quarter of the disc.
        float turn = Next() * 2f * MathF.PI,
            distance = MathF.Sqrt(Next());
        return new float3(MathF.Cos(turn) * distance, 0f, MathF.Sin(turn) * distance);
    }

    float Between(float2 range) => math.lerp(range.x, range.y, Next());

    // From 0 to below 1. Each system has its own generator, so that effects don't influence each other.
    float Next()
    {
        // These shifts would keep a state of 0 at 0 forever, which is why Restart replaces a seed
        // of 0.
        random ^= random << 13;
        random ^= random >> 17;
        random ^= random << 5;
        // The upper 24 bits fit a float exactly, so the result can't round up to 1.
        return (random >> 8) / 16777216f;
    }
}
