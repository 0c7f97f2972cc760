using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Hollin.Modelling;

/// <summary>
/// What <see cref="OcclusionBake"/> has found out, kept from one start of the program to the next: working it out takes
/// most of a second before the first battle. Any thread.
/// </summary>
public static class KnownShades
{
    const string file = "shades";

    // Several times what all models take. Old ones go when it is full.
    const int mostBytes = 4 << 20;

    static readonly ConcurrentDictionary<ulong, byte[]> shades = [];
    static bool isOutdated;

    /// <summary>Takes what an earlier start has left there.</summary>
    public static void Load(DataFolder data)
    {
        if (data.Read(file) is not { Length: <= mostBytes } kept)
            return;
        for (var left = kept.AsSpan(); left.Length >= sizeof(ulong) + sizeof(int); )
        {
            ulong key = MemoryMarshal.Read<ulong>(left);
            int length = MemoryMarshal.Read<int>(left[sizeof(ulong)..]);
            left = left[(sizeof(ulong) + sizeof(int))..];
            if (length < 0 || length > left.Length)
                return;
            shades[key] = left[..length].ToArray();
            left = left[length..];
        }
    }

    /// <summary>Leaves all of it for the next start, if there is anything new.</summary>
    public static void Store(DataFolder data)
    {
        if (!isOutdated)
            return;
        isOutdated = false;
        using var stream = new MemoryStream();
        foreach (var (key, bytes) in shades)
        {
            stream.Write(MemoryMarshal.AsBytes([key]));
            stream.Write(MemoryMarshal.AsBytes([bytes.Length]));
            stream.Write(bytes);
        }
        if (stream.Length > mostBytes)
            data.Delete(file);
        else
            data.Write(file, stream.ToArray());
    }

    /// <summary>One byte for each corner, or null.</summary>
    internal static byte[]? Find(ulong key, int corners) => shades.TryGetValue(key, out var found) && found.Length == corners ? found : null;

    internal static void Add(ulong key, byte[] found)
    {
        shades[key] = found;
        isOutdated = true;
    }
}
