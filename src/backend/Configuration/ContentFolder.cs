using System.Security.Cryptography;
using System.Text;
using Cindermoor.Interop;
using Google.Protobuf;

namespace Backend.Configuration;

/// <summary>Loads the authored files, and keeps what came out of them for the next start.</summary>
internal static class ContentFolder
{
    const string CacheName = "content.cache";

    /// <summary>Looks for content/backend beside the program and above it, then here and above.</summary>
    public static string? Find() => Upwards(AppContext.BaseDirectory) ?? Upwards(Environment.CurrentDirectory);

    static string? Upwards(string start)
    {
        for (var folder = new DirectoryInfo(start); folder is not null; folder = folder.Parent)
        {
            string content = Path.Combine(folder.FullName, "content", "backend");
            if (Directory.Exists(content))
                return content;
        }
        return null;
    }

    /// <exception cref="ContentException">
    /// A file is missing, can't be read, contradicts another, or lacks what it had at the last start and players may have.
    /// </exception>
    public static Content Load(string folder, string cacheFolder, string newPlayer = LocalBackendOptions.UsualNewPlayer)
    {
        string cache = Path.Combine(cacheFolder, CacheName);
        byte[] build = KeyOfBuild(newPlayer),
            key = [.. build, .. KeyOfFiles(folder)];
        if (ReadCache(cache, key) is { } known)
            return known;

        var content = LoadFiles(folder, newPlayer);
        // Another version of the game may take away what it likes. Its rules know what becomes of it.
        if (ReadCache(cache, build) is { } former && ContentCheck.FindLosses(former, content) is [_, ..] lost)
            throw new ContentException(lost.Select(fault => ContentFile.AddLine(folder, fault)));
        WriteCache(cache, key, content);
        return content;
    }

    public static Content Load(string folder) => LoadFiles(folder, LocalBackendOptions.UsualNewPlayer);

    public static Content LoadFiles(string folder, string newPlayer)
    {
        var tables = new ConfigDbProto();
        var content = new Content { Tables = tables };

        // The first use of a description makes it, which several threads may not do at once.
        _ = ContentReflection.Descriptor;
        try
        {
            // PERF: at once, the largest first: 70 ms in place of 180 for a new process.
            Parallel.Invoke(
                () => tables.Quests = ContentFile.Read<QuestsConfigProto>(folder, "quests"),
                () => tables.Rewards = ContentFile.Read<RewardsConfigProto>(folder, "rewards"),
                () => content.NewPlayer = ContentFile.Read<Accounts.PlayerState>(folder, newPlayer),
                () => content.Server = ContentFile.Read<ServerSettings>(folder, "server"),
                () => tables.Castle = ContentFile.Read<CastlesConfigProto>(folder, "castles"),
                () => tables.Units = ContentFile.Read<UnitsConfigProto>(folder, "units"),
                () => tables.Shop = ContentFile.Read<ShopConfigProto>(folder, "shop"),
                () => tables.Leaderboard = ContentFile.Read<LeaderboardConfigProto>(folder, "leaderboard"),
                () => tables.RankUp = ContentFile.Read<RankUpConfigProto>(folder, "rank-up"),
                () => tables.Expeditions = ContentFile.Read<ExpeditionsConfigProto>(folder, "expeditions"),
                () => tables.Settings = ContentFile.Read<SettingsConfigProto>(folder, "settings"),
                () => tables.Lords = ContentFile.Read<LordsConfigProto>(folder, "lords"),
                () => tables.Upgrades = ContentFile.Read<CardUpgradesConfigProto>(folder, "upgrades"),
                () => tables.Leagues = ContentFile.Read<LeaguesConfigProto>(folder, "leagues")
            );
        }
        catch (AggregateException several) when (several.InnerExceptions.All(fault => fault is ContentException))
        {
            throw new ContentException(several.InnerExceptions.Select(fault => fault.Message));
        }
        List<string> faults =
        [
            .. ContentCheck.FindFaults(content, newPlayer),
            .. ContentPictures.AddVersions(content.Server, folder),
            .. ContentMaps.FindMissing(content.Server, folder),
        ];
        return faults.Count == 0 ? content : throw new ContentException(faults.Select(fault => ContentFile.AddLine(folder, fault)));
    }

    // Another build may read the files in another way.
    static byte[] KeyOfBuild(string newPlayer) =>
        SHA256.HashData([
            .. typeof(ContentFolder).Module.ModuleVersionId.ToByteArray(),
            .. typeof(ConfigDbProto).Module.ModuleVersionId.ToByteArray(),
            .. Encoding.UTF8.GetBytes(newPlayer),
        ]);

    static byte[] KeyOfFiles(string folder)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        if (Directory.Exists(folder))
            foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
                hash.AppendData(File.ReadAllBytes(file));
        foreach (string map in ContentMaps.FilesBeside(folder))
            hash.AppendData(Encoding.UTF8.GetBytes(Path.GetFileName(map)));
        return hash.GetHashAndReset();
    }

    // PERF: 5 ms in place of 300, most of which the JSON reader spends on learning the messages' fields.
    /// <param name="key">The build's alone for whatever files it has read last.</param>
    static Content? ReadCache(string path, byte[] key)
    {
        const int keys = 2 * SHA256.HashSizeInBytes;
        if (!File.Exists(path))
            return null;
        ReadOnlySpan<byte> cached = File.ReadAllBytes(path);
        if (!cached.StartsWith(key) || cached.Length < keys + SHA256.HashSizeInBytes)
            return null;

        // A copy that the disk has damaged counts as none.
        var hash = cached.Slice(keys, SHA256.HashSizeInBytes);
        var content = cached[(keys + hash.Length)..];
        return hash.SequenceEqual(SHA256.HashData(content)) ? Content.Parser.ParseFrom(content) : null;
    }

    static void WriteCache(string path, byte[] key, Content content)
    {
        byte[] bytes = content.ToByteArray();
        string beside = path + ".new";
        File.WriteAllBytes(beside, [.. key, .. SHA256.HashData(bytes), .. bytes]);
        File.Move(beside, path, overwrite: true);
    }
}
