namespace Hollin.Look;

/// <summary>What effects add to a figure's own values in one frame.</summary>
struct FigurePose
{
    public static readonly FigurePose none = new() { scale = 1f, height = 1f };

    public float3 offset;
    public float scale,
        height,
        yaw,
        flash,
        fall;

    /// <param name="age">Age of the effect, as a share of its duration.</param>
    /// <param name="direction">The effect's own direction, in radians.</param>
    public void Add(PoseMoment[] moments, float age, float direction)
    {
        int next = 0;
        while (next < moments.Length && moments[next].at <= age)
            next++;
        var (a, b) = (moments[Math.Max(0, next - 1)], moments[Math.Min(next, moments.Length - 1)]);
        float t = a == b ? 0f : math.unlerp(a.at, b.at, age);
        t = t * t * (3f - 2f * t);
        float push = math.lerp(a.push, b.push, t);
        offset += new float3(MathF.Cos(direction) * push, math.lerp(a.lift, b.lift, t), MathF.Sin(direction) * push);
        scale *= math.lerp(a.scale, b.scale, t);
        height *= math.lerp(a.height, b.height, t);
        yaw += math.lerp(a.turn, b.turn, t) * math.degToRad;
        fall = MathF.Max(fall, math.lerp(a.fall, b.fall, t));
        float light = math.lerp(a.flash, b.flash, t);
        if (MathF.Abs(light) > MathF.Abs(flash))
            flash = light;
    }
}
