using System.Security.Cryptography;
using System.Text;

namespace Backend.Operators;

/// <summary>
/// Who can write into a server's data folder runs the server. A command leaves a key there for as long as it talks with the
/// server, so there is none that could be stolen or forgotten.
/// </summary>
internal sealed class OperatorKey : IDisposable
{
    const string Name = "operator.key";

    readonly string file;

    public string Value { get; } = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));

    public OperatorKey(string dataFolder)
    {
        file = Path.Combine(dataFolder, Name);
        File.Delete(file);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var stream = new FileStream(file, options);
        stream.Write(Encoding.ASCII.GetBytes(Value));
    }

    public static bool Fits(string? key, string dataFolder)
    {
        string file = Path.Combine(dataFolder, Name);
        if (string.IsNullOrEmpty(key) || !File.Exists(file))
            return false;
        byte[] wanted = File.ReadAllBytes(file);
        return wanted.Length > 0 && CryptographicOperations.FixedTimeEquals(wanted, Encoding.UTF8.GetBytes(key));
    }

    public void Dispose() => File.Delete(file);
}
