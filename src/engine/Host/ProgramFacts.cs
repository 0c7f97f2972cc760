using System.Reflection;
using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>Information about this program and the machine on which it runs.</summary>
public sealed partial class ProgramFacts
{
    const string idFile = "device-id";

    static readonly string[] localeVariables = ["LC_ALL", "LC_MESSAGES", "LANG"];

    readonly DataFolder data;
    string? id;

    internal ProgramFacts(DataFolder data) => this.data = data;

    /// <summary>The version of the running program, such as "1.4.2".</summary>
    public string version { get; set; } =
        (Assembly.GetEntryAssembly()?.GetCustomAttribute<AssemblyInformationalVersionAttribute>()?.InformationalVersion ?? "0.0.0").Split('+')[0];

    /// <summary>"Ubuntu 24.04 LTS", for bug reports and analytics.</summary>
    public string system { get; set; } = RuntimeInformation.OSDescription;

    /// <summary>"PC X64, 8 cores".</summary>
    public string device { get; set; } = $"PC {RuntimeInformation.OSArchitecture}, {Environment.ProcessorCount} cores";

    /// <summary>The memory available to the program, in megabytes.</summary>
    public int memory { get; set; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>In megabytes; 0 if unknown.</summary>
    public int graphicsMemory { get; set; }

    /// <summary>Identifies this installation, not its user. It survives the deletion of the preferences.</summary>
    public string deviceId => id ??= ReadId() ?? MakeId();

    /// <summary>The user's language as two letters; "en" if it is unknown.</summary>
    public string language { get; set; } = LanguageOf(OperatingSystem.IsWindows() ? WindowsLocale() : UnixLocale());

    /// <summary>The address with which the program was started, or the last one that was opened since.</summary>
    public string? link { get; private set; }

    /// <summary>Raised on the main thread when a link to the game is opened.</summary>
    public event Action<string>? LinkOpened;

    public void OpenLink(string address)
    {
        link = address;
        LinkOpened?.Invoke(address);
    }

    internal static string LanguageOf(string? locale)
    {
        string letters = (locale ?? "").Split('_', '-', '.')[0].ToLowerInvariant();
        return letters.Length is 2 or 3 && letters.All(char.IsAsciiLetter) ? letters : "en";
    }

    string? ReadId()
    {
        string text = System.Text.Encoding.UTF8.GetString(data.Read(idFile) ?? []).Trim();
        return Guid.TryParse(text, out _) ? text : null;
    }

    string MakeId()
    {
        string made = Guid.NewGuid().ToString();
        data.Write(idFile, made);
        return made;
    }

    static string? UnixLocale() => localeVariables.Select(Environment.GetEnvironmentVariable).FirstOrDefault(v => !string.IsNullOrEmpty(v));

    // The runtime is configured without cultures here, so it can't tell the language.
    static string? WindowsLocale()
    {
        Span<char> name = stackalloc char[85];
        int length = GetUserDefaultLocaleName(ref MemoryMarshal.GetReference(name), name.Length);
        return length > 1 ? new string(name[..(length - 1)]) : null;
    }

    [LibraryImport("kernel32", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int GetUserDefaultLocaleName(ref char name, int size);
}
