namespace Loam.ECS;

public static class TabardUtils
{
    /// <summary>Makes room for an index. Returns true if the array was too short. New elements are zero.</summary>
    /// <param name="resizeWithOffset">Doubles the size instead of adding only the necessary room.</param>
    public static bool Resize<T>(int index, ref SpanArray<T> arr, bool resizeWithOffset = true)
        where T : unmanaged
    {
        if (index < arr.Length)
            return false;
        int shift = resizeWithOffset ? 1 : 0;
        var grown = new SpanArray<T>(Math.Max(index << shift, arr.Length << shift) + 1);
        arr.AsSpan().CopyTo(grown.AsSpan());
        arr.Dispose();
        arr = grown;
        return true;
    }
}
