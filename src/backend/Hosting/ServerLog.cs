using System.Globalization;

namespace Backend.Hosting;

/// <summary>What happens on a server, line by line for its operator: on the terminal, and in the data folder.</summary>
internal sealed class ServerLog(string dataFolder) : IDisposable
{
    // With the former file it is twice as much at most. Nobody can fill the disk by making the server talk.
    const long LargestFile = 10_000_000;

    readonly Lock gate = new();
    readonly string path = Path.Combine(dataFolder, "server.log");
    StreamWriter? file;

    public void Write(LogLevel level, string text)
    {
        string line = string.Create(CultureInfo.InvariantCulture, $"{DateTime.Now:yyyy-MM-dd HH:mm:ss}  {(level >= LogLevel.Warning ? "! " : "")}{text}");
        lock (gate)
        {
            (level >= LogLevel.Warning ? Console.Error : Console.Out).WriteLine(line);
            try
            {
                Keep(line);
            }
            catch (IOException)
            {
                // A full disk is told of by those who lose something by it. The terminal has the line.
                file = null;
            }
        }
    }

    void Keep(string line)
    {
        if (file is { BaseStream.Length: > LargestFile })
        {
            file.Dispose();
            file = null;
            File.Move(path, path + ".old", overwrite: true);
        }
        if (file is null)
        {
            Directory.CreateDirectory(dataFolder);
            file = new StreamWriter(path, append: true) { AutoFlush = true };
        }
        file.WriteLine(line);
    }

    public void Dispose()
    {
        lock (gate)
            file?.Dispose();
    }
}
