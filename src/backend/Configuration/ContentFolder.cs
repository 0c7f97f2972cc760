using System.Security.Cryptography;
using Cindermoor.Interop;
using Google.Protobuf;

namespace Backend.Configuration;

/// <summary>Loads the authored files, and keeps what came out of them for the next start.</summary>
internal static class ContentFolder
{
    private const string CacheName = "content.cache";

    /// <summary>Looks for content/backend here and above.</summary>
    public static string? Find()
    {
        for (var folder = new DirectoryInfo(Directory.GetCurrentDirectory()); folder is not null; folder = folder.Parent)
        {
            string content = Path.Combine(folder.FullName, "content", "backend");
            if (Directory.Exists(content))
                return content;
        }
        return null;
    }

    /// <exception cref="ContentException">A file is missing, can't be read or contradicts another.</exception>
    public static Content Load(string folder, string cacheFolder)
    {
        string cache = Path.Combine(cacheFolder, CacheName);
        byte[] key = KeyOf(folder);
        if (ReadCache(cache, key) is { } known)
            return known;

        var content = Load(folder);
        WriteCache(cache, key, content);
        return content;
    }

    public static Content Load(string folder)
    {
        var content = new Content
        {
            Tables = new ConfigDbProto
            {
                Settings = ContentFile.Read<SettingsConfigProto>(folder, "settings"),
                Units = ContentFile.Read<UnitsConfigProto>(folder, "units"),
                Rewards = ContentFile.Read<RewardsConfigProto>(folder, "rewards"),
                Lords = ContentFile.Read<LordsConfigProto>(folder, "lords"),
                Upgrades = ContentFile.Read<CardUpgradesConfigProto>(folder, "upgrades"),
                Leagues = ContentFile.Read<LeaguesConfigProto>(folder, "leagues"),
                Quests = ContentFile.Read<QuestsConfigProto>(folder, "quests"),
                Leaderboard = ContentFile.Read<LeaderboardConfigProto>(folder, "leaderboard"),
                RankUp = ContentFile.Read<RankUpConfigProto>(folder, "rank-up"),
                Shop = ContentFile.Read<ShopConfigProto>(folder, "shop"),
                Castle = ContentFile.Read<CastlesConfigProto>(folder, "castles"),
                Expeditions = ContentFile.Read<ExpeditionsConfigProto>(folder, "expeditions"),
            },
            Server = ContentFile.Read<ServerSettings>(folder, "server"),
            NewPlayer = ContentFile.Read<Accounts.PlayerState>(folder, "new-player"),
        };
        var faults = ContentCheck.FindFaults(content);
        return faults.Count == 0 ? content : throw new ContentException(faults);
    }

    // Another build may read the files in another way, so it counts as a part of them.
    private static byte[] KeyOf(string folder)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(ContentFolder).Module.ModuleVersionId.ToByteArray());
        hash.AppendData(typeof(ConfigDbProto).Module.ModuleVersionId.ToByteArray());
        if (Directory.Exists(folder))
            foreach (string file in Directory.EnumerateFiles(folder, "*.json").Order(StringComparer.Ordinal))
                hash.AppendData(File.ReadAllBytes(file));
        return hash.GetHashAndReset();
    }

    // PERF: 5 ms in place of 300, most of which the JSON reader spends on learning the messages' fields.
    private static Content? ReadCache(string path, byte[] key)
    {
        if (!File.Exists(path))
            return null;
        byte[] cached = File.ReadAllBytes(path);
        return cached.AsSpan().StartsWith(key) ? Content.Parser.ParseFrom(cached, key.Length, cached.Length - key.Length) : null;
    }

    private static void WriteCache(string path, byte[] key, Content content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        string beside = $"{path}.{Guid.NewGuid():N}";
        using (var file = File.Create(beside))
        {
            file.Write(key);
            content.WriteTo(file);
            file.Flush(flushToDisk: true);
        }
        File.Move(beside, path, overwrite: true);
    }
}
