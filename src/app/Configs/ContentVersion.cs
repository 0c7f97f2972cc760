using System.Security.Cryptography;
using System.Text;

namespace Orrery.Configs;

/// <summary>
/// Tells apart what battles are made of. Machines only exchange commands, so with other units or maps they would play different
/// battles; another word, sound or colour does no harm.
/// </summary>
public static class ContentVersion
{
    // The server's rules come from the server, and no battle reads the others. A folder that isn't here counts.
    static readonly string[] without = ["backend", "configs", "look", "models", "popups", "sounds", "texts", "tutorial", "workshop"];

    const string battleConfig = "configs/BattleConfig.json";

    static (string folder, Task<string> version) known = ("", Task.FromResult(""));

    public static string current => Find().Result;

    /// <summary>Reads the content on another thread, so that nobody has to wait for it later.</summary>
    public static void Prepare() => Find();

    internal static Task<string> Find()
    {
        string folder = Engine.current.assets.folder;
        if (known.folder != folder)
            known = (folder, Task.Run(() => Compute(folder)));
        return known.version;
    }

    static string Compute(string folder)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        var files = Directory
            .EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => (file, name: Path.GetRelativePath(folder, file).Replace('\\', '/')))
            .Where(static entry => entry.name == battleConfig || !without.Contains(entry.name.Split('/')[0]))
            .OrderBy(static entry => entry.name, StringComparer.Ordinal);
        foreach (var (file, name) in files)
        {
            hash.AppendData(Encoding.UTF8.GetBytes(name));
            // Some systems end lines with two characters.
            hash.AppendData(Array.FindAll(File.ReadAllBytes(file), static letter => letter != '\r'));
        }
        return Convert.ToHexStringLower(hash.GetHashAndReset().AsSpan(0, 4));
    }
}
