using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Hollin;

/// <summary>
/// Caches results on the disk that take long to compute and are always the same: the occlusion of models, drawn textures. Without it, the first battle
/// starts a second later. Any thread.
/// </summary>
public static class ResultCache
{
    const string file = "kept-work";

    // Several times the size of all results. When it is full, old results are removed.
    const int maxBytes = 6 << 20;

    static readonly ConcurrentDictionary<ulong, byte[]> results = [];
    static bool isOutdated;

    /// <summary>Loads the results of previous runs.</summary>
    public static void Load(DataFolder data)
    {
        if (data.Read(file) is not { Length: <= maxBytes } kept)
            return;
        for (var left = kept.AsSpan(); left.Length >= sizeof(ulong) + sizeof(int); )
        {
            ulong key = MemoryMarshal.Read<ulong>(left);
            int length = MemoryMarshal.Read<int>(left[sizeof(ulong)..]);
            left = left[(sizeof(ulong) + sizeof(int))..];
            if (length < 0 || length > left.Length)
                return;
            results[key] = left[..length].ToArray();
            left = left[length..];
        }
    }

    /// <summary>Saves the results if there are new ones.</summary>
    public static void Store(DataFolder data)
    {
        if (!isOutdated)
            return;
        isOutdated = false;
        using var stream = new MemoryStream();
        foreach (var (key, bytes) in results)
        {
            stream.Write(MemoryMarshal.AsBytes([key]));
            stream.Write(MemoryMarshal.AsBytes([bytes.Length]));
            stream.Write(bytes);
        }
        if (stream.Length > maxBytes)
            data.Delete(file);
        else
            data.Write(file, stream.ToArray());
    }

    /// <summary>Returns the cached result of <paramref name="make"/>, which is only called again when the maker's assembly has changed.</summary>
    /// <param name="length">Length of the result. Any other length means that the cache is damaged.</param>
    /// <param name="make">Must not depend on anything except the code of <typeparamref name="TMaker"/>'s assembly.</param>
    public static byte[] Get<TMaker>(int length, Func<byte[]> make)
    {
        byte[] maker = [.. typeof(TMaker).Module.ModuleVersionId.ToByteArray(), .. Encoding.UTF8.GetBytes(typeof(TMaker).FullName!)];
        ulong key = MemoryMarshal.Read<ulong>(SHA256.HashData(maker));
        if (Find(key, length) is { } known)
            return known;
        var made = make();
        Add(key, made);
        return made;
    }

    /// <summary>Null if it isn't cached, or damaged.</summary>
    internal static byte[]? Find(ulong key, int length) => results.TryGetValue(key, out var found) && found.Length == length ? found : null;

    internal static void Add(ulong key, byte[] found)
    {
        results[key] = found;
        isOutdated = true;
    }
}
