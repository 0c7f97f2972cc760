/*
 * Represents rotations as unit quaternions and converts them from and to axes and angles. Euler
 * combines three AxisAngle rotations, LookRotation builds perpendicular axes and passes them to
 * FromAxes, and eulerAngles goes back to degrees. Multiplying by a float3 rotates it. The
 * operators don't normalize, so the length must be kept at 1, with math.normalize if rounding adds
 * up.
 */
using System.Globalization;

namespace Hollin;

/// <summary>A rotation (x, y, z, w). Combine them as <c>parent * child</c>. Euler angles are in degrees and applied in the order z, x, y.</summary>
public struct quaternion(float x, float y, float z, float w) : IEquatable<quaternion>
{
    public float x = x,
        y = y,
        z = z,
        w = w;

    /// <summary>
    /// Not the same as default, whose w is 0. A product with default is all zeros.
    /// </summary>
    public static readonly quaternion identity = new(0f, 0f, 0f, 1f);

    public static quaternion AxisAngle(float3 unitAxis, float radians)
    {
        // Half the angle, because rotating a vector applies the quaternion twice. 90 degrees
        // around up gives (0, 0.707, 0, 0.707), which turns forward to right. An axis of another
        // length would give a quaternion that isn't of length 1.
        float s = math.sin(radians * 0.5f);
        return new quaternion(unitAxis.x * s, unitAxis.y * s, unitAxis.z * s, math.cos(radians * 0.5f));
    }

    /// <summary>Angles in degrees, applied around z, then x, then y.</summary>
    public static quaternion Euler(float xDegrees, float yDegrees, float zDegrees)
    {
        var aroundX = AxisAngle(float3.right, xDegrees * math.degToRad);
        var aroundY = AxisAngle(float3.up, yDegrees * math.degToRad);
        var aroundZ = AxisAngle(float3.forward, zDegrees * math.degToRad);
        // The rightmost factor is applied first, so this order gives z, x, y.
        return aroundY * (aroundX * aroundZ);
    }

    public static quaternion Euler(float3 degrees) => Euler(degrees.x, degrees.y, degrees.z);

    /// <summary>Rotates +z towards <paramref name="forward"/>. A zero vector gives the identity. An up vector parallel to forward is replaced.</summary>
    public static quaternion LookRotation(float3 forward, float3 up)
    {
        if (forward.lengthSquared < 1e-12f)
            return identity;
        var f = math.normalize(forward);
        var r = math.cross(up, f);
        // A short cross product means that up is zero or nearly parallel to f. The replacement is
        // chosen by f.y so that it can't be parallel to f as well.
        if (r.lengthSquared < 1e-10f)
            r = math.cross(math.abs(f.y) > 0.9f ? float3.forward : float3.up, f);
        r = math.normalize(r);
        // Recomputes up to be perpendicular to both. f and r are perpendicular unit vectors, so
        // the result needs no normalizing.
        var u = math.cross(f, r);
        return FromAxes(r, u, f);
    }

    public static quaternion LookRotation(float3 forward) => LookRotation(forward, float3.up);

    /// <summary>The rotation with these unit vectors as local axes.</summary>
    public static quaternion FromAxes(float3 r, float3 u, float3 f)
    {
        // Expects perpendicular axes with cross(r, u) = f. The trace is then 4 * w * w - 1, so s
        // below is 4 * w: the identity has trace 3, s = 4 and w = 1.
        float trace = r.x + u.y + f.z;
        if (trace > 0f)
        {
            float s = MathF.Sqrt(trace + 1f) * 2f;
            return new quaternion((u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, s * 0.25f);
        }
        // With w small, dividing by it would be inexact, so the largest diagonal element selects
        // the component to divide by. A half turn around y has r.x = -1, u.y = 1 and f.z = -1,
        // which gives s = 4 and (0, 1, 0, 0).
        if (r.x > u.y && r.x > f.z)
        {
            float s = MathF.Sqrt(1f + r.x - u.y - f.z) * 2f;
            return new quaternion(s * 0.25f, (r.y + u.x) / s, (f.x + r.z) / s, (u.z - f.y) / s);
        }
        if (u.y > f.z)
        {
            float s = MathF.Sqrt(1f + u.y - r.x - f.z) * 2f;
            return new quaternion((r.y + u.x) / s, s * 0.25f, (u.z + f.y) / s, (f.x - r.z) / s);
        }
        float q = MathF.Sqrt(1f + f.z - r.x - u.y) * 2f;
        return new quaternion((f.x + r.z) / q, (u.z + f.y) / q, q * 0.25f, (r.y - u.x) / q);
    }

    /// <summary>Angles in degrees, each from 0 to below 360. The inverse of <see cref="Euler(float3)"/>.</summary>
    public readonly float3 eulerAngles
    {
        get
        {
            // Rounding can push this sine slightly beyond 1. The check for straight up or down
            // catches that before asin is called.
            float sinX = 2f * (w * x - y * z);
            float3 radians;
            // When looking straight up or down, rotations around y and z are the same. Only y is used.
            if (math.abs(sinX) > 0.999999f)
                radians = new float3(math.PI * 0.5f * math.sign(sinX), 2f * math.atan2(y, w), 0f);
            else
                radians = new float3(
                    math.asin(sinX),
                    math.atan2(2f * (w * y + x * z), 1f - 2f * (x * x + y * y)),
                    math.atan2(2f * (w * z + x * y), 1f - 2f * (x * x + z * z))
                );
            // asin only covers -90 to 90, so other x angles come back as a different triple for
            // the same rotation: (120, 0, 0) becomes about (60, 180, 180).
            return new float3(
                math.WrapDegrees(radians.x * math.radToDeg),
                math.WrapDegrees(radians.y * math.radToDeg),
                math.WrapDegrees(radians.z * math.radToDeg)
            );
        }
    }

    /// <summary>
    /// Equals the inverse only for length 1.
    /// </summary>
    public readonly quaternion conjugate => new(-x, -y, -z, w);

    public static quaternion operator *(quaternion a, quaternion b) =>
        new(
            a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
            a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x,
            a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z
        );

    /// <summary>
    /// Gives the same as q * v * conjugate for a unit quaternion, but with two cross products
    /// instead of two full multiplications.
    /// </summary>
    public static float3 operator *(quaternion q, float3 v)
    {
        var axis = new float3(q.x, q.y, q.z);
        var t = 2f * math.cross(axis, v);
        return v + q.w * t + math.cross(axis, t);
    }

    /// <summary>
    /// Compares components, not rotations: q and -q turn vectors alike but are unequal here.
    /// </summary>
    public static bool operator ==(quaternion a, quaternion b) => a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w;

    public static bool operator !=(quaternion a, quaternion b) => !(a == b);

    public readonly bool Equals(quaternion other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z) && w.Equals(other.w);

    public override readonly bool Equals(object? other) => other is quaternion o && Equals(o);

    public override readonly int GetHashCode() => HashCode.Combine(x, y, z, w);

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x}, {y}, {z}, {w})");
}
