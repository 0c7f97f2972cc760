using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Hollin;

/// <summary>
/// Results that take long to work out and are the same each time, kept from one start of the program to the next: shades of
/// models, drawn textures. Without them the first battle comes a second later. Any thread.
/// </summary>
public static class KeptWork
{
    const string file = "kept-work";

    // Several times what all of it takes. Old results go when it is full.
    const int mostBytes = 6 << 20;

    static readonly ConcurrentDictionary<ulong, byte[]> results = [];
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
            results[key] = left[..length].ToArray();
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
        foreach (var (key, bytes) in results)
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

    /// <summary>What <paramref name="make"/> returns. It is asked again when the maker's assembly has changed.</summary>
    /// <param name="length">Of the result; one that differs is damaged.</param>
    /// <param name="make">May depend on nothing but the code of <typeparamref name="TMaker"/>'s assembly.</param>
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

    /// <summary>Null when it is not known, or damaged.</summary>
    internal static byte[]? Find(ulong key, int length) => results.TryGetValue(key, out var found) && found.Length == length ? found : null;

    internal static void Add(ulong key, byte[] found)
    {
        results[key] = found;
        isOutdated = true;
    }
}
