/*
 * Builds the matrix that rotates a vector around an axis, and applies it. SetAxisAngle overwrites
 * all nine elements, so the earlier content doesn't matter, and MultiplyVector3 then returns the
 * rotated vector; VecMath.RotateTowards uses them in this order. The indexer and Get reach single
 * elements by reference.
 */
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Hollin;

namespace Loam.ECS;

/// <summary>A rotation matrix, stored by columns: <c>mRC</c> is row R of column C.</summary>
public struct fpmatrix3x3
{
    /// <summary>
    /// The indexer counts through memory from m00, so reordering these fields would change what
    /// each index means.
    /// </summary>
    public float m00,
        m10,
        m20,
        m01,
        m11,
        m21,
        m02,
        m12,
        m22;

    public static readonly fpmatrix3x3 identity = new()
    {
        m00 = 1f,
        m11 = 1f,
        m22 = 1f,
    };
    public static readonly fpmatrix3x3 zero = default;

    /// <summary>From 0 to 8, in storage order.</summary>
    [UnscopedRef]
    public ref float this[int index]
    {
        get
        {
            // The cast turns negative numbers into huge ones, so one comparison covers both ends.
            if ((uint)index > 8)
                throw new IndexOutOfRangeException("Invalid matrix index!");
            return ref Unsafe.Add(ref m00, index);
        }
    }

    public void SetIdentity() => this = identity;

    public void SetZero() => this = zero;

    /// <param name="axis">Of unit length.</param>
    public void SetAxisAngle(float3 axis, float radians) => GetRotMatrixNormVec(ref this, axis, radians);

    public static void GetRotMatrixNormVec(ref fpmatrix3x3 m, float3 v, float radians)
    {
        float s = math.sin(radians);
        float c = math.cos(radians);
        float oc = 1f - c;
        float xx = v.x * v.x,
            yy = v.y * v.y,
            zz = v.z * v.z;
        float xy = v.x * v.y,
            yz = v.y * v.z,
            zx = v.z * v.x;
        float xs = v.x * s,
            ys = v.y * s,
            zs = v.z * s;
        // Around (0, 0, 1) by 90 degrees, s = 1 and c = 0 give m10 = 1 and m01 = -1, so (1, 0, 0)
        // turns to (0, 1, 0).
        m.m00 = oc * xx + c;
        m.m10 = oc * xy + zs;
        m.m20 = oc * zx - ys;
        m.m01 = oc * xy - zs;
        m.m11 = oc * yy + c;
        m.m21 = xs + oc * yz;
        m.m02 = ys + oc * zx;
        m.m12 = oc * yz - xs;
        m.m22 = oc * zz + c;
    }

    public readonly float3 MultiplyVector3(float3 v) =>
        new(m00 * v.x + m01 * v.y + m02 * v.z, m10 * v.x + m11 * v.y + m12 * v.z, m20 * v.x + m21 * v.y + m22 * v.z);
}

public static class fpmatrix3x3Ext
{
    /// <summary>
    /// Row 1 of column 2 is index 1 + 3 * 2 = 7, which is m12.
    /// </summary>
    public static ref float Get(this ref fpmatrix3x3 m, int row, int column) => ref m[row + 3 * column];
}
