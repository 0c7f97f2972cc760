using System.Globalization;
using System.Net;
using System.Net.Sockets;

namespace Backend.Hosting;

/// <summary>
/// Makes one server the owner of a data folder. Players are kept in memory, so a second one, started by a second game,
/// would undo the work of the first. It learns the owner's address instead.
/// </summary>
internal sealed class DataFolder : IDisposable
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);
    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(50);

    readonly FileStream ownership;
    readonly string addressFile,
        portFile;

    DataFolder(FileStream ownership, string addressFile)
    {
        this.ownership = ownership;
        this.addressFile = addressFile;
        portFile = Path.Combine(Path.GetDirectoryName(addressFile)!, "port");
        File.Delete(addressFile);
    }

    /// <returns>The folder for the one who owns it now, or the address of its owner.</returns>
    public static async Task<(DataFolder? Own, Uri? Owner)> ClaimAsync(string path, CancellationToken cancellation)
    {
        if (File.Exists(path))
            throw new IOException($"{path} is a file. Name a folder with --data.");
        Directory.CreateDirectory(path);
        string addressFile = Path.Combine(path, "address");
        for (var waited = TimeSpan.Zero; ; waited += Pause)
        {
            try
            {
                // The system gives it back when the process dies.
                var ownership = File.Open(Path.Combine(path, "owner"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
                return (new DataFolder(ownership, addressFile), null);
            }
            catch (IOException) when (waited < Patience)
            {
                // The owner may still be starting, or just stopping.
                if (ReadAddress(addressFile) is { } owner)
                    return (null, owner);
                await Task.Delay(Pause, cancellation);
            }
        }
    }

    /// <summary>
    /// The port of the last run when it is free, else 0. Clients keep things by the server's address, and a session that is
    /// open finds the way back.
    /// </summary>
    public int FindLastPort(IPAddress host)
    {
        if (!File.Exists(portFile) || !int.TryParse(File.ReadAllText(portFile), out int port))
            return 0;
        try
        {
            using var trial = new TcpListener(host, port);
            trial.Start();
            return port;
        }
        catch (Exception fault) when (fault is SocketException or ArgumentOutOfRangeException)
        {
            return 0;
        }
    }

    /// <summary>Where the server of these players is, or null when none runs.</summary>
    public static Uri? FindOwner(string path) => ReadAddress(Path.Combine(path, "address"));

    public void Announce(Uri address)
    {
        File.WriteAllText(portFile, address.Port.ToString(CultureInfo.InvariantCulture));
        string beside = addressFile + ".new";
        File.WriteAllText(beside, address.ToString());
        File.Move(beside, addressFile, overwrite: true);
    }

    public void Dispose()
    {
        // Somebody may have deleted the folder meanwhile.
        if (File.Exists(addressFile))
            File.Delete(addressFile);
        ownership.Dispose();
    }

    static Uri? ReadAddress(string addressFile)
    {
        try
        {
            return new Uri(File.ReadAllText(addressFile));
        }
        catch (Exception missing) when (missing is FileNotFoundException or DirectoryNotFoundException)
        {
            return null;
        }
    }
}
