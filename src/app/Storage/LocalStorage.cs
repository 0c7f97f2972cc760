using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text.Json;
using Google.Protobuf;

namespace Orrery.App;

/// <summary>
/// Values that outlive the program, one for each scope, in a file of the data folder. What was read or stored once comes
/// from memory: the same object for all who ask. Any thread.
/// </summary>
public static class LocalStorage<T>
{
    const int stampBytes = 8;

    static readonly ConditionalWeakTable<DataFolder, Dictionary<string, T>> caches = [];

    /// <param name="versionGuard">What another version of the program has written does not count.</param>
    /// <param name="serializer">JSON when none is given.</param>
    /// <returns>False when there is nothing, or nothing that can be read.</returns>
    public static bool TryGet(string? scope, bool versionGuard, ISerializer? serializer, out T? data)
    {
        var folder = Engine.current.data;
        var cache = caches.GetOrCreateValue(folder);
        lock (cache)
        {
            if (cache.TryGetValue(scope ?? "", out data))
                return true;
            if (
                folder.Read(GetStorageFileName(scope)) is not { Length: >= stampBytes } file
                || (versionGuard && BinaryPrimitives.ReadInt64LittleEndian(file) != LocalStorageSettings.currentVersion)
            )
                return false;
            try
            {
                data = (serializer ?? LocalStorageSettings.defaultSerializer).DeserializeObject<T>(file[stampBytes..]);
            }
            // Damaged, or written by another version.
            catch (Exception e) when (e is JsonException or InvalidProtocolBufferException or NotSupportedException)
            {
                Log.Info($"{GetStorageFileName(scope)} can't be read and counts as missing: {e.Message}");
                return false;
            }
            if (data == null)
                return false;
            cache[scope ?? ""] = data;
            return true;
        }
    }

    /// <returns>False when it could not be written; the player has been told, and the last value stays.</returns>
    public static bool Store(string? scope, ISerializer? serializer, T data)
    {
        var folder = Engine.current.data;
        var cache = caches.GetOrCreateValue(folder);
        lock (cache)
        {
            byte[] value = (serializer ?? LocalStorageSettings.defaultSerializer).SerializeObject(data),
                file = new byte[stampBytes + value.Length];
            BinaryPrimitives.WriteInt64LittleEndian(file, LocalStorageSettings.currentVersion);
            value.CopyTo(file, stampBytes);
            if (!folder.Write(GetStorageFileName(scope), file))
                return false;
            cache[scope ?? ""] = data;
            return true;
        }
    }

    /// <summary>Scopes may come from outside: what could lead to another folder is written as its number.</summary>
    public static string GetStorageFileName(string? scope)
    {
        string safe = string.Concat((scope ?? "").Select(static c => char.IsAsciiLetterOrDigit(c) || c is '.' or '_' or '-' ? $"{c}" : $"%{(int)c:X2}"));
        return $"{safe.Replace("..", "%2E%2E")}_{typeof(T).Name}";
    }
}
