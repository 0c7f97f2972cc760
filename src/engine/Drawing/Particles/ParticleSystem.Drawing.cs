/*
 * Draws each living particle as a quad that faces the camera. Draw combines the particle's initial
 * colour and size with the curves over its life, gets the quad's half axes from GetAxes and its
 * centre from WorldPosition, and writes four corners into the context's shared batch. GetReach
 * reports a sphere around the object that grows with the farthest particle.
 */
namespace Hollin;

public sealed partial class ParticleSystem
{
    protected internal override void GetReach(out float3 center, out float radius)
    {
        center = prop.position;
        radius = 0f;
        for (int i = 0; i < liveCount; i++)
            radius = MathF.Max(radius, math.distance(WorldPosition(particles[i]), center) + particles[i].size * 2f);
        // With a radius this negative, DrawContext.Sees finds nothing visible.
        if (liveCount == 0)
            radius = -1e9f;
    }

    protected internal override void Draw(DrawContext context)
    {
        var texture = sprite?.texture ?? Engine.current.drawing.softDisc;
        var part = sprite?.part ?? new Rect(0, 0, texture.width, texture.height);
        var uv = new Rect(part.x / texture.width, part.y / texture.height, part.width / texture.width, part.height / texture.height);
        // The size is the picture's width: a part of 64 by 32 pixels gives 0.5 and a quad half as
        // high as wide.
        float proportion = part.height / part.width;
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        for (int i = 0; i < liveCount; i++)
        {
            ref readonly var particle = ref particles[i];
            // Stays below 1 after a step, because Age removes particles that reach their lifetime.
            float life = particle.age / particle.lifetime;
            var tint = particle.color * settings.colorOverLife.Evaluate(life) * color;
            float size = particle.size * settings.sizeOverLife.Evaluate(life);
            // Must come before AddQuad, which already reserves the corners.
            if (tint.a <= 0f || size <= 0f)
                continue;
            GetAxes(context, particle, size, out var x, out var y);
            y *= proportion;
            var center = WorldPosition(particle);
            uint packed = QuadBatch.Pack(tint, settings.cover);
            var corners = quads.AddQuad(texture);
            // From bottom left to bottom right, top right and top left. The lower corners take
            // yMax because v grows downwards in the texture.
            corners[0] = new QuadVertex(center - x - y, new float2(uv.x, uv.yMax), packed);
            corners[1] = new QuadVertex(center + x - y, new float2(uv.xMax, uv.yMax), packed);
            corners[2] = new QuadVertex(center + x + y, new float2(uv.xMax, uv.y), packed);
            corners[3] = new QuadVertex(center - x + y, new float2(uv.x, uv.y), packed);
        }
    }

    float3 WorldPosition(in Particle particle) => settings.isLocal ? prop.localToWorld.TransformPoint(particle.position) : particle.position;

    // Half of the particle's width and height as vectors in the world.
    void GetAxes(DrawContext context, in Particle particle, float size, out float3 x, out float3 y)
    {
        float half = size * 0.5f;
        var flight = settings.isLocal ? prop.rotation * particle.velocity : particle.velocity;
        // Only the part of the flight that lies in the picture plane can stretch the quad.
        float across = math.dot(flight, context.right),
            along = math.dot(flight, context.up);
        float seen = MathF.Sqrt(across * across + along * along);
        // A particle that flies straight at the camera has no direction in the picture. It would
        // divide by zero below, so it is turned by its degrees instead.
        if (settings.stretch > 0f && seen > 1e-4f)
        {
            var direction = (context.right * across + context.up * along) / seen;
            // Size 1, a seen speed of 4 and a stretch of 0.5 give 0.5 + 1 = 1.5, so the whole quad
            // is 3 long: its size plus the 2 units flown.
            x = direction * (half + seen * settings.stretch * 0.5f);
            y = math.cross(context.forward, direction) * half;
            return;
        }
        var (sin, cos) = MathF.SinCos(particle.degrees * math.degToRad);
        x = (context.right * cos + context.up * sin) * half;
        y = (context.up * cos - context.right * sin) * half;
    }
}
