using System.Diagnostics.CodeAnalysis;

namespace Loam.ECS;

/// <summary>Copies between arrays of different states. The target's array is reused if it has the right length.</summary>
public static class ArrayUtils
{
    public static void Copy<T>(T[]? fromArr, [NotNullIfNotNull(nameof(fromArr))] ref T[]? arr)
    {
        if (fromArr == null)
        {
            arr = null;
            return;
        }
        if (arr == null || arr.Length != fromArr.Length)
            arr = new T[fromArr.Length];
        Array.Copy(fromArr, arr, arr.Length);
    }

    /// <summary>For elements that own other resources. Surplus elements of the target are released.</summary>
    public static void Copy<T, TCopy>(T[]? fromArr, [NotNullIfNotNull(nameof(fromArr))] ref T[]? arr, TCopy copy)
        where TCopy : IArrayElementCopy<T>
    {
        int length = fromArr?.Length ?? 0;
        for (int i = length; i < arr?.Length; i++)
            copy.Recycle(ref arr[i]);
        if (fromArr == null)
        {
            arr = null;
            return;
        }
        if (arr == null || arr.Length != length)
            Array.Resize(ref arr, length);
        for (int i = 0; i < length; i++)
            copy.Copy(in fromArr[i], ref arr[i]);
    }

    /// <summary>Makes room for an index, with some spare room. Returns true if the array was too short.</summary>
    public static bool Resize<T>(int index, [NotNull] ref T[]? arr)
    {
        if (arr != null && index < arr.Length)
            return false;
        Array.Resize(ref arr, Math.Max(index + 1, (arr?.Length ?? 0) * 2));
        return true;
    }
}
