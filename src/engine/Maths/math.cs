/*
 * Collects the scalar, vector and quaternion functions that the other maths types share. The
 * trigonometric functions and pow pass through ExactMath and are then cast to float, while the
 * rest use plain arithmetic or MathF. Nothing here keeps state, and angles are in radians except
 * in WrapDegrees.
 */
namespace Hollin;

/// <summary>
/// Single-precision maths with bit-identical results on every machine. <c>min</c> and <c>max</c> return the first operand if the second is NaN, so a NaN
/// limit has no effect.
/// </summary>
public static class math
{
    public const float PI = 3.1415927f;
    public const float degToRad = 0.017453292f;
    public const float radToDeg = 57.29578f;

    public static float min(float a, float b) => b < a ? b : a;

    public static float max(float a, float b) => b > a ? b : a;

    public static int min(int a, int b) => a < b ? a : b;

    public static int max(int a, int b) => a > b ? a : b;

    /// <summary>
    /// Expects lo &lt;= hi, but doesn't throw otherwise: the lower limit is tested first. A NaN
    /// value fails both comparisons and is returned as it is.
    /// </summary>
    public static float clamp(float v, float lo, float hi) =>
        v < lo ? lo
        : v > hi ? hi
        : v;

    public static int clamp(int v, int lo, int hi) =>
        v < lo ? lo
        : v > hi ? hi
        : v;

    public static float saturate(float v) => clamp(v, 0f, 1f);

    public static float abs(float v) => MathF.Abs(v);

    public static float sqrt(float v) => MathF.Sqrt(v);

    public static float floor(float v) => MathF.Floor(v);

    public static float ceil(float v) => MathF.Ceiling(v);

    /// <summary>
    /// Doesn't limit t, so values outside of 0 to 1 extrapolate. At t = 1, rounding can leave the
    /// result slightly off b.
    /// </summary>
    public static float lerp(float a, float b, float t) => a + (b - a) * t;

    /// <summary>Moves a value towards its target by at most one step.</summary>
    public static float towards(float v, float goal, float step) => v + clamp(goal - v, -step, step);

    /// <summary>
    /// The inverse of lerp, also without limits: 25 between 10 and 20 gives 1.5. Equal ends return
    /// 0 instead of dividing by zero.
    /// </summary>
    public static float unlerp(float a, float b, float v) => a == b ? 0f : (v - a) / (b - a);

    /// <summary>
    /// NaN fails both comparisons and gives 0.
    /// </summary>
    public static float sign(float v) =>
        v > 0f ? 1f
        : v < 0f ? -1f
        : 0f;

    public static float sin(float radians) => (float)ExactMath.Sin(radians);

    public static float cos(float radians) => (float)ExactMath.Cos(radians);

    /// <summary>
    /// Divides before the cast, so that the sine and cosine aren't each rounded to float first.
    /// </summary>
    public static float tan(float radians) => (float)(ExactMath.Sin(radians) / ExactMath.Cos(radians));

    public static float asin(float v) => (float)ExactMath.Asin(v);

    public static float acos(float v) => (float)ExactMath.Acos(v);

    public static float atan2(float y, float x) => (float)ExactMath.Atan2(y, x);

    public static float pow(float v, float exponent) => (float)ExactMath.Pow(v, exponent);

    public static float dot(float2 a, float2 b) => a.x * b.x + a.y * b.y;

    public static float dot(float3 a, float3 b) => a.x * b.x + a.y * b.y + a.z * b.z;

    /// <summary>
    /// Swapping the operands negates the result.
    /// </summary>
    public static float3 cross(float3 a, float3 b) => new(a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x);

    public static float distance(float2 a, float2 b) => (a - b).length;

    public static float distance(float3 a, float3 b) => (a - b).length;

    public static float distancesq(float2 a, float2 b) => (a - b).lengthSquared;

    public static float distancesq(float3 a, float3 b) => (a - b).lengthSquared;

    /// <summary>Returns length 1; a zero vector stays zero.</summary>
    public static float2 normalize(float2 v)
    {
        float length = v.length;
        // The comparison is also false for NaN, which therefore gives zero, as do components so
        // small that their squares underflow, such as 1e-30.
        return length > 0f ? v / length : float2.zero;
    }

    /// <summary>Returns length 1; a zero vector stays zero.</summary>
    public static float3 normalize(float3 v)
    {
        float length = v.length;
        return length > 0f ? v / length : float3.zero;
    }

    public static float2 lerp(float2 a, float2 b, float t) => a + (b - a) * t;

    public static float3 lerp(float3 a, float3 b, float t) => a + (b - a) * t;

    public static float2 min(float2 a, float2 b) => new(min(a.x, b.x), min(a.y, b.y));

    public static float2 max(float2 a, float2 b) => new(max(a.x, b.x), max(a.y, b.y));

    public static float3 min(float3 a, float3 b) => new(min(a.x, b.x), min(a.y, b.y), min(a.z, b.z));

    public static float3 max(float3 a, float3 b) => new(max(a.x, b.x), max(a.y, b.y), max(a.z, b.z));

    /// <summary>Interpolates along the shorter way. <paramref name="t"/> can be outside of 0 to 1.</summary>
    public static quaternion slerp(quaternion a, quaternion b, float t)
    {
        float d = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
        // q and -q are the same rotation. A negative dot product means that b is the farther of
        // the two forms, so it is negated.
        if (d < 0f)
        {
            d = -d;
            b = new quaternion(-b.x, -b.y, -b.z, -b.w);
        }
        float fromA = 1f - t,
            fromB = t;
        // For nearly equal rotations the sine would be close to 0 and the division inexact, so the
        // linear weights stay. This also keeps a d rounded above 1 away from acos.
        if (d < 0.9995f)
        {
            float angle = acos(d);
            float s = sin(angle);
            // At d = 0 and t = 0.5 the angle is 90 degrees, and both weights are sin(45) /
            // sin(90), about 0.707.
            fromA = sin(angle * fromA) / s;
            fromB = sin(angle * fromB) / s;
        }
        // The linear weights give a length slightly below 1, which this corrects.
        return normalize(new quaternion(a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB, a.w * fromA + b.w * fromB));
    }

    public static quaternion normalize(quaternion q)
    {
        float length = MathF.Sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
        // A zero quaternion is no rotation, so the identity is returned instead.
        return length > 0f ? new quaternion(q.x / length, q.y / length, q.z / length, q.w / length) : quaternion.identity;
    }

    /// <summary>From 0 to below 360.</summary>
    public static float WrapDegrees(float degrees)
    {
        // Floor also handles negative angles: -90 / 360 rounds down to -1, which gives -90 + 360 =
        // 270.
        float wrapped = degrees - 360f * MathF.Floor(degrees / 360f);
        // A tiny negative angle such as -0.000001 rounds to exactly 360 after the addition, which
        // would break the upper limit.
        return wrapped >= 360f ? 0f : wrapped;
    }
}
