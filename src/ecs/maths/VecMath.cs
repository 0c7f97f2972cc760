using Hollin;

namespace Loam.ECS;

/// <summary>Angles and rotations of vectors with bit-identical results on every machine. The result depends on the order of the operations.</summary>
public static class VecMath
{
    const float tooShort = 1e-5f;
    const float nearlyOne = 0.99999f;

    /// <summary>In degrees, from 0 to 180; 0 if one of the vectors has no length.</summary>
    public static float Angle(float2 lhs, float2 rhs) => Angle(MathF.Sqrt(lhs.lengthSquared * rhs.lengthSquared), math.dot(lhs, rhs));

    /// <inheritdoc cref="Angle(float2, float2)"/>
    public static float Angle(float3 lhs, float3 rhs) => Angle(MathF.Sqrt(lhs.lengthSquared * rhs.lengthSquared), math.dot(lhs, rhs));

    /// <summary>t isn't limited to 0 to 1.</summary>
    public static float2 Lerp(float2 lhs, float2 rhs, float t) => lhs + (rhs - lhs) * t;

    /// <summary>Rotates a vector by at most <paramref name="angleMove"/> radians, and changes its length by at most <paramref name="magnitudeMove"/>.</summary>
    public static float3 RotateTowards(float3 lhs, float3 rhs, float angleMove, float magnitudeMove)
    {
        float lhsLength = lhs.length;
        float rhsLength = rhs.length;
        if (!(lhsLength > tooShort && rhsLength > tooShort))
            return MoveTowards(lhs, rhs, magnitudeMove);

        var lhsNorm = lhs / lhsLength;
        var rhsNorm = rhs / rhsLength;
        float dot = math.dot(lhsNorm, rhsNorm);
        if (dot > nearlyOne)
            return MoveTowards(lhs, rhs, magnitudeMove);

        float3 axis;
        if (dot < -nearlyOne)
        {
            axis = OrthoNormalVectorFast(lhsNorm);
        }
        else
        {
            angleMove = math.min(angleMove, math.acos(dot));
            axis = math.cross(lhsNorm, rhsNorm);
            axis *= 1f / axis.length;
        }
        var turn = fpmatrix3x3.zero;
        turn.SetAxisAngle(axis, angleMove);
        return turn.MultiplyVector3(lhsNorm) * ClampedMove(lhsLength, rhsLength, magnitudeMove);
    }

    public static float3 MoveTowards(float3 lhs, float3 rhs, float clampedDistance)
    {
        var delta = rhs - lhs;
        float distanceSquared = delta.lengthSquared;
        if (!(distanceSquared > clampedDistance * clampedDistance))
            return rhs;
        float distance = MathF.Sqrt(distanceSquared);
        return distance > tooShort ? lhs + delta / distance * clampedDistance : lhs;
    }

    public static float ClampedMove(float lhs, float rhs, float clampedDelta)
    {
        float delta = rhs - lhs;
        return delta > 0f ? lhs + math.min(delta, clampedDelta) : lhs - math.min(-delta, clampedDelta);
    }

    /// <summary>Any unit vector that is perpendicular to the given one.</summary>
    public static float3 OrthoNormalVectorFast(float3 n)
    {
        if (MathF.Abs(n.z) > 0.70710677f)
        {
            float a = 1f / MathF.Sqrt(n.y * n.y + n.z * n.z);
            return new float3(0f, -n.z * a, n.y * a);
        }
        float b = 1f / MathF.Sqrt(n.x * n.x + n.y * n.y);
        return new float3(-n.y * b, n.x * b, 0f);
    }

    /// <summary>Corrects a cosine that exceeds 1 because of rounding. NaN counts as 1.</summary>
    internal static float ClampCosine(float cosine)
    {
        if (!(cosine <= 1f))
            cosine = 1f;
        return cosine < -1f ? -1f : cosine;
    }

    static float Angle(float lengths, float dot) => lengths < float.Epsilon ? 0f : math.acos(ClampCosine(dot / lengths)) * math.radToDeg;
}
