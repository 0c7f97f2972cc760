using Hollin;

namespace Loam.ECS;

public static partial class MathUtils
{
    static readonly int[] orientationOfSector = [2, 1, 0, 7, 6, 5, 4, 3];
    static readonly int[] rawIndexOfOrientation = [1, 2, 4, 7, 6, 5, 3, 0];

    /// <summary>One of eight directions, clockwise from 0 for +y.</summary>
    public static int GetOrientation(float2 dir) => FromSector((WrapOnce(AngleOf(dir) + 22.5f)) / 45f);

    /// <inheritdoc cref="GetOrientation(float2)"/>
    /// <param name="steps">Number of sectors of the circle. Only the first eight have a direction.</param>
    public static void GetOrientation(ref int orientation, float2 dir, int steps = 8)
    {
        float step = 360f / steps;
        orientation = FromSector(WrapOnce(step * 0.5f + AngleOf(dir)) / step);
    }

    public static int ConvertOrientationToRawIndex(int orientation) => (uint)orientation < 8 ? rawIndexOfOrientation[orientation] : 0;

    static float AngleOf(float2 dir) => math.atan2(dir.y, dir.x) * math.radToDeg;

    static float WrapOnce(float degrees)
    {
        if (degrees < 0f)
            degrees += 360f;
        return degrees > 360f ? degrees - 360f : degrees;
    }

    // NaN has no direction.
    static int FromSector(float sector) => sector is >= 0f and < 8f ? orientationOfSector[(int)sector] : 0;
}
