namespace Loam.ECS.Pathfinding;

/// <summary>Merges boxes that share a whole face.</summary>
public static class BoundsCompressor
{
    /// <summary>Whether two boxes share a face, with a tolerance of <paramref name="error"/>.</summary>
    public static bool HasSharedSide(in Bounds a, in Bounds b, float error)
    {
        float3 aMin = a.min,
            aMax = a.max,
            bMin = b.min,
            bMax = b.max;
        bool sameX = IsNear(aMin.x, bMin.x, error) && IsNear(aMax.x, bMax.x, error);
        bool sameY = IsNear(aMin.y, bMin.y, error) && IsNear(aMax.y, bMax.y, error);
        bool sameZ = IsNear(aMin.z, bMin.z, error) && IsNear(aMax.z, bMax.z, error);
        return sameY && sameZ && Touch(aMin.x, aMax.x, bMin.x, bMax.x, error)
            || sameX && sameZ && Touch(aMin.y, aMax.y, bMin.y, bMax.y, error)
            || sameX && sameY && Touch(aMin.z, aMax.z, bMin.z, bMax.z, error);
    }

    /// <summary>
    /// Joins the first two boxes that share a side, in the order of the list, then starts over, until no two are left.
    /// The joined box takes the later one's place, and the first of the remaining boxes fills the gap.
    /// </summary>
    public static void CompressBounds(List<Bounds>? list, float error)
    {
        if (list == null || list.Count < 2)
            return;
        int start = 0;
        for (int i = 0; i < list.Count; i++)
        {
            int j = FindPartner(list, i, error);
            while (j >= 0)
            {
                list[j] = Join(list[i], list[j]);
                list[i] = list[start++];
                // PERF: starting over means only this: boxes up to i had no partner before, so only the joined one can be new to them.
                (i, j) = FindPartnerOf(list, start, i, j, error);
            }
        }
        list.RemoveRange(0, start);
    }

    static int FindPartner(List<Bounds> list, int i, float error)
    {
        for (int j = i + 1; j < list.Count; j++)
            if (HasSharedSide(list[i], list[j], error))
                return j;
        return -1;
    }

    static (int i, int j) FindPartnerOf(List<Bounds> list, int start, int last, int joined, float error)
    {
        for (int i = start; i < last; i++)
            if (HasSharedSide(list[i], list[joined], error))
                return (i, joined);
        last = Math.Max(start, last);
        return (last, FindPartner(list, last, error));
    }

    static Bounds Join(in Bounds a, in Bounds b) => Bounds.FromMinMax(math.min(a.min, b.min), math.max(a.max, b.max));

    static bool Touch(float aMin, float aMax, float bMin, float bMax, float error) => IsNear(aMin, bMax, error) || IsNear(aMax, bMin, error);

    static bool IsNear(float a, float b, float error) => Math.Abs(a - b) <= error;
}
