using System.Security.Cryptography;
using System.Text;

namespace Orrery.Configs;

/// <summary>
/// Tells apart what players have in <c>content/</c>. Their machines only exchange commands, so with other units or maps they
/// would play different battles.
/// </summary>
public static class ContentVersion
{
    // The server's rules come from the server.
    const string serverFolder = "backend";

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
            .Where(static entry => !entry.name.StartsWith($"{serverFolder}/", StringComparison.Ordinal))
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
