using System.Security.Cryptography;
using System.Text;

namespace Orrery.App;

/// <summary>
/// Tells apart what battles are made of. Machines only exchange commands, so with other rules, units or maps they would play different
/// battles; another word, sound or colour does no harm.
/// </summary>
public static class ContentVersion
{
    // The server's rules come from the server, and no battle reads the others. A folder that isn't here counts.
    static readonly string[] without = ["backend", "configs", "look", "models", "popups", "sounds", "texts", "tutorial", "workshop"];

    const string battleConfig = "configs/BattleConfig.json";

    static (string folder, Task<(string battles, string whole)> versions) known = ("", Task.FromResult(("", "")));

    public static string current => Find().Result.battles;

    /// <summary>Reads the content on another thread, so that nobody has to wait for it later.</summary>
    public static void Prepare() => Find();

    /// <returns>That of battles, and that of every file, which tells whether anything has changed on this machine.</returns>
    internal static Task<(string battles, string whole)> Find()
    {
        string folder = Engine.current.assets.folder;
        if (known.folder != folder)
            known = (folder, Task.Run(() => Compute(folder)));
        return known.versions;
    }

    static (string battles, string whole) Compute(string folder)
    {
        using var battles = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        using var whole = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        battles.AppendData(Encoding.UTF8.GetBytes(RulesVersion.current));
        var files = Directory
            .EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => (file, name: Path.GetRelativePath(folder, file).Replace('\\', '/')))
            .OrderBy(static entry => entry.name, StringComparer.Ordinal);
        foreach (var (file, name) in files)
        {
            byte[] title = Encoding.UTF8.GetBytes(name),
                content = File.ReadAllBytes(file);
            whole.AppendData(title);
            whole.AppendData(content);
            if (name != battleConfig && without.Contains(name.Split('/')[0]))
                continue;
            battles.AppendData(title);
            // Some systems end lines with two characters.
            battles.AppendData(Array.FindAll(content, static letter => letter != '\r'));
        }
        return (Shorten(battles), Convert.ToHexStringLower(whole.GetHashAndReset()));
    }

    static string Shorten(IncrementalHash hash) => Convert.ToHexStringLower(hash.GetHashAndReset().AsSpan(0, 4));
}
